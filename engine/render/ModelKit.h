#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "engine/render/MeshRenderer.h"

namespace Engine {

// Meshes and materials that things share: what is equal is drawn together.
class ModelKit : public Service {
public:
    // A child that shows the mesh.
    MeshRenderer& Show(Node& parent, std::shared_ptr<Mesh> mesh);

    // Made when first asked for.
    std::shared_ptr<Mesh> Model(const std::string& key, const std::function<Mesh()>& make);
    std::shared_ptr<Material> Plain(const Color& color);

private:
    std::map<std::string, std::shared_ptr<Mesh>> _meshes;
    std::map<uint32_t, std::shared_ptr<Material>> _plain;
};

}  // namespace Engine
