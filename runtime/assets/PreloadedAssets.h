/*
 * Passes a material from whoever loads it to whoever draws with it later; reading throws until a
 * non-null one has been set, and setting null makes it throw again.
 */
#pragma once

#include <memory>
#include <stdexcept>

#include "engine/core/Scoped.h"

namespace Engine {
class Material;
}

namespace Orvex {

// What the login loads for the world before that opens.
class PreloadedAssets : public Service {
public:
    const std::shared_ptr<Material>& WorldViewQuadMaterial() const {
        if (!_worldViewQuadMaterial) throw std::runtime_error("WorldView Quad Material failed to Load");
        return _worldViewQuadMaterial;
    }
    void SetWorldViewQuadMaterial(std::shared_ptr<Material> material) {
        _worldViewQuadMaterial = std::move(material);
    }

private:
    std::shared_ptr<Material> _worldViewQuadMaterial;
};

}  // namespace Orvex
