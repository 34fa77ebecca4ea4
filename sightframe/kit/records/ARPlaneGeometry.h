#pragma once

#include "sightframe/kit/records/Record.h"

namespace Sightframe {

// The form of a flat surface. The engine tells only its outline.
struct ARPlaneGeometry {
    std::vector<glm::vec3> vertices;
    std::vector<glm::vec2> textureCoordinates;
    std::vector<int16_t> triangleIndices;
    std::vector<glm::vec3> boundaryVertices;
    EngineMemory::Share held;

    static constexpr std::string_view kName = "Sightframe.AR.PlaneGeometry.ARPlaneGeometry+Serialized";
    static void Fields(auto field, auto& self) {
        field("boundaryVertices", self.boundaryVertices);
        field("textureCoordinates", self.textureCoordinates);
        field("triangleIndices", self.triangleIndices);
        field("vertices", self.vertices);
    }
};

}  // namespace Sightframe
