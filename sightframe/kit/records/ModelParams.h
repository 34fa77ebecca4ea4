#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

// The model that sees depth with a single camera.
struct ModelParams {
    uint32_t width = 0, height = 0;  // of what it puts out
    float nearDistance = 0, farDistance = 0;
    std::string version;
    float focalLength = 0;  // in its own pixels; 0 until the first depth has come

    static constexpr std::string_view kName = "Sightframe.AR.Depth.ModelParams";
    static void Fields(auto field, auto& self) {
        field("farDistance", self.farDistance);
        field("focalLength", self.focalLength);
        field("height", self.height);
        field("nearDistance", self.nearDistance);
        field("version", self.version);
        field("width", self.width);
    }
};

}  // namespace Sightframe
