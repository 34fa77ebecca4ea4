#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

// Points on real surfaces. Those that the engine follows have an identifier each.
struct ARPointCloud {
    std::vector<glm::vec3> points;
    std::vector<uint64_t> identifiers;
    float worldScale = 0;
    EngineMemory::Share held;

    static constexpr std::string_view kName = "Sightframe.AR.PointCloud.ARPointCloud+Serialized";
    static void Fields(auto field, auto& self) {
        field("identifiers", self.identifiers);
        field("points", self.points);
        field("worldScale", self.worldScale);
    }
};

}  // namespace Sightframe
