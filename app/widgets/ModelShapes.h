#pragma once

#include "engine/render/Mesh.h"

// What the game's small models are built of.
namespace Orvex::ModelShapes {

constexpr uint32_t kWall = 0xF6E7CF, kStone = 0xC9C6C0, kDark = 0x6B4A30;

glm::mat4 At(float x, float y, float z, float turn = 0);  // in degrees
Mesh Box(float x, float y, float z, uint32_t color);
Mesh Roof(float width, float depth, float height, uint32_t color);
Mesh House(uint32_t roof, float size = 1);
Mesh Tree();
// In a cloak and a broad hat, taller than a house.
Mesh Robber();

}  // namespace Orvex::ModelShapes
