#pragma once

#include <random>

#include "engine/data/InsertionMap.h"
#include "protocol/Forward.h"
#include "settlement/board/Hex.h"

namespace Engine {
class Files;
}

// Made-up boards to develop with.
namespace Orvex {

struct HexTileData {
    HexFaceIndex Index;
    Resource::ResourceType Resource{};
    int ChitValue = 0;
    FactionColor Faction{};
    bool Purchased = false;
    Rpc::EarnMethod EarnMethod{};
};
using HexTileTable = InsertionMap<HexFaceIndex, HexTileData>;

// Another one each time. Two kinds of land make up most of it; no two of the best numbers are neighbours, as
// far as the dice allow.
struct HexGridTemporaryArrayGenerator {
    static HexTileTable GenerateHexData(std::mt19937& random);
};

// Always the same one, from content/settlement/AllTiles.json. Raises an error when that is broken.
const HexTileTable& LoadHexTileDataFromJson(const Engine::Files& files);

}  // namespace Orvex
