#pragma once

#include "engine/core/Names.h"
#include "engine/render/Mesh.h"

// A chest full of gold, in metres; its front is to the south. The lid is hinged at its own origin.
namespace Orvex::ModelShapes {

Mesh Chest();
Mesh ChestLid();
inline constexpr glm::vec3 kChestHinge{0, 0.34f, 0.21f};

}  // namespace Orvex::ModelShapes
