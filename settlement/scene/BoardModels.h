#pragma once

#include <string_view>

#include "engine/render/Mesh.h"
#include "protocol/Forward.h"

// What a settlement is made of, in code. A mesh of two ranges has its own colours in the first; the second
// takes those of a faction. All of them stand on the ground around the origin, their doors towards -z.
namespace Orvex::BoardModels {

constexpr int kTileVariants = 3;
// Its middle stays free for the chit, its corners for buildings.
Mesh Tile(Resource::ResourceType resource, int variant);
constexpr float kTileTop = 2;
// Carries a building, or waits for one.
Mesh Platform(bool isOpen);
// Leans against a platform from outside, towards +z.
Mesh Beam();
// Upright, from its left end at the origin to the right.
constexpr float kBarLength = 6;
Mesh Bar();
constexpr float kPlatformTop = 2.75f;
// By the name of its template; what is not there looks like "house".
Mesh Building(std::string_view name, int level);
Mesh TownHall(int level);

// The ground under all tiles up to that far, and shallow water around it.
Mesh Plates(int radius);
// Along the outer edge of the last ring, with a tower at each of its six corners.
Mesh Wall(int radius);
// Covers a faction's sector.
Mesh Tarp(Faction::FactionColor faction, int radius);

// One of six that frame a tile: the one towards +z.
constexpr int kOutlinePieces = 6;
Mesh OutlinePiece();
Mesh OutlineGround();
Mesh Chevron();
Mesh Chit();
Mesh ChitFace();

}  // namespace Orvex::BoardModels
