#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

// A way in which the phone's camera can take pictures.
struct ARVideoFormat {
    int32_t framesPerSecond = 0;
    glm::vec2 imageResolution{0}, textureResolution{0};

    static constexpr std::string_view kName = "Sightframe.AR.VideoFormat.ARVideoFormat+Serialized";
    static void Fields(auto field, auto& self) {
        field("framesPerSecond", self.framesPerSecond);
        field("imageResolution", self.imageResolution);
        field("textureResolution", self.textureResolution);
    }
};

}  // namespace Sightframe
