#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

class EngineReferenceImage;

// A picture that the engine looks for in the real world.
struct ARReferenceImage {
    std::string name;
    glm::vec2 physicalSize{0};                           // metres
    std::shared_ptr<const EngineReferenceImage> engine;  // null when another device told of it

    static constexpr std::string_view kName = "Sightframe.AR.ReferenceImage.ARReferenceImage+Serialized";
    static void Fields(auto field, auto& self) {
        field("name", self.name);
        field("physicalSize", self.physicalSize);
    }
};

}  // namespace Sightframe
