#pragma once

#include <glm/vec3.hpp>

#include <cstdint>
#include <span>
#include <vector>

namespace Orvex::Triangulator {

// Cuts a simple polygon into triangles: three indices into `points` each, wound the same way whichever way
// the outline runs. The points themselves are flattened onto the ground plane, as seen along the normal;
// callers that still need them pass a copy. A polygon that crosses itself gives what was found until no
// corner could be cut.
std::vector<uint32_t> Triangulate(std::span<glm::vec3> points, const glm::vec3& normal = {0, 1, 0});

}  // namespace Orvex::Triangulator
