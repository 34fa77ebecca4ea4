/*
 * A record of one map, listing the fields that travel and comparing by identifier alone.
 */
#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

// What the engine has learned of the surroundings: where it begins.
struct ARMap {
    Guid identifier;
    NativeHandle nativeHandle;
    glm::mat4 transform{0};
    float worldScale = 1;
    EngineMemory::Share held;

    // Maps with the same identifier are equal even if transform or worldScale differ, so this
    // can't tell whether a map has changed.
    bool operator==(const ARMap& other) const { return identifier == other.identifier; }

    static constexpr std::string_view kName = "Sightframe.AR.SLAM.ARMap+Serialized";
    static void Fields(auto field, auto& self) {
        field("identifier", self.identifier);
        field("nativeHandle", self.nativeHandle);
        field("transform", self.transform);
        field("worldScale", self.worldScale);
    }
};

using Maps = std::vector<ARMap>;

}  // namespace Sightframe
