#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/Rect.h"

namespace Engine {
class Texture;
}

namespace Sightframe {
using namespace Engine;

// A part of a depth picture, for shaders and for questions. As viewports do, it begins at the bottom left.
class DepthTexture {
public:
    // The part may reach beyond the picture, whose top row comes first; what is missing there is 0. An empty
    // one means all of it. The conversion is for each value that is there.
    void Update(std::span<const float> disparities, glm::ivec2 size, const Rect& part = {},
                const std::function<float(float)>& depthConversion = {});

    glm::ivec2 Size() const { return _size; }
    std::span<const float> Values() const { return _values; }
    // Between 0 and 1, blended with its neighbours; beyond that the edge goes on.
    float At(glm::vec2 point) const;
    // Red is the value.
    const std::shared_ptr<Texture>& OnCard();

private:
    glm::ivec2 _size{0};
    std::vector<float> _values;
    std::shared_ptr<Texture> _texture;
    bool _isNew = false;
};

}  // namespace Sightframe
