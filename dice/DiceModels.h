#pragma once

#include "engine/render/Mesh.h"

namespace Orvex::DiceModels {

// From -1 to 1 along each axis; range 1 are the pips.
Mesh Die();
Mesh DieOf(const std::array<int, 6>& pipsOfFaces);
// Body and pips of the two that settlements are harvested with.
inline constexpr Color kPair[][2] = {{Rgb(0xD8473F), kWhite}, {Rgb(0xF2B830), Rgb(0x4A3410)}};
// Which face looks that way, from 0 for the one of a single pip.
extern const std::array<glm::vec3, 6> kFaces;

// Its floor is at height 0.
constexpr float kTrayRadius = 12.2f;
Mesh Tray();
// Gold, lying flat.
Mesh Coin();

}  // namespace Orvex::DiceModels
