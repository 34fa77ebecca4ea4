#pragma once

#include "engine/render/Texture.h"

namespace Sightframe {

struct TextureExtension {
    // Stands in for a picture that isn't there yet; a new one each time.
    static std::shared_ptr<Engine::Texture> gray() {
        Engine::Image image({2, 2});
        for (size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = i % 4 == 3 ? 255 : 128;
        return std::make_shared<Engine::Texture>(std::move(image));
    }
};

}  // namespace Sightframe
