/*
 * Supplies tile tables for made-up boards, either rolled from a random source or read from a
 * shipped JSON file. A rolled board picks its lands first, deals them out by faction, and corrects
 * the numbers last, once all tiles exist. Both ways take a tile's faction from its position, so
 * callers can use the two tables alike.
 */
#include "settlement/demo/HexGridTemporaryArrayGenerator.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"

namespace Orvex {

using Resource::ResourceType;

HexTileTable HexGridTemporaryArrayGenerator::GenerateHexData(std::mt19937& random) {
    const auto between = [&](int least, int most) {
        return std::uniform_int_distribution(least, most)(random);
    };
    const auto chit = [&](auto isRefused) {
        for (;;)
            if (const int value = between(2, 11); !isRefused(value)) return value;
    };
    std::vector<ResourceType> kinds{Resource::GRAIN, Resource::LUMBER, Resource::WOOL, Resource::BRICK,
                                    Resource::ORE};
    const auto draw = [&] { return kinds[size_t(between(0, int(kinds.size()) - 1))]; };
    const ResourceType first = draw(), second = draw();
    // Two equal draws could otherwise end in a board of a single kind, so the third draw is then
    // made from the other four. If the first two differ, the third may repeat either.
    if (first == second) std::erase(kinds, first);
    const ResourceType third = draw();

    // 32 + 16 + 6 = 54 lands, and each faction gets the same bag in an order of its own. A sector
    // must not have more tiles than that outside the first ring, since each takes one from the
    // back.
    std::vector<ResourceType> bag(32, first);
    bag.insert(bag.end(), 16, second);
    bag.insert(bag.end(), 6, third);
    std::map<FactionColor, std::vector<ResourceType>> lands;
    for (const FactionColor faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        std::ranges::shuffle(bag, random);
        lands[faction] = bag;
    }

    // Every other face around the centre, so the first two kinds alternate on the ring.
    constexpr HexFaceIndex kFirst[] = {{1, 0, -1}, {0, -1, 1}, {-1, 1, 0}};
    HexTileTable tiles;
    for (const HexFaceIndex& face : OrvexMath::TilesInRange({}, HexGrid::MapSize)) {
        const int distance = OrvexMath::CubeDistance(face, {});
        HexTileData tile{
            .Index = face, .Faction = HexGrid::CubeIndexToFaction(face), .Purchased = distance < 2};
        tile.ChitValue = chit([](int value) { return value == 7; });
        if (distance == 0) {
            tile.EarnMethod = Rpc::TOWN_HALL;
        } else if (distance == 1) {
            tile.EarnMethod = Rpc::STARTING_RESOURCE;
            tile.Resource = std::ranges::count(kFirst, face) ? first : second;
        } else {
            auto& land = lands[tile.Faction];
            tile.EarnMethod = Rpc::DICE_ROLL;
            tile.Resource = land.back();
            land.pop_back();
        }
        tiles[face] = tile;
    }

    const auto isBest = [&](const HexFaceIndex& face) {
        const auto tile = tiles.find(face);
        return tile != tiles.end() && (tile->second.ChitValue == 6 || tile->second.ChitValue == 8);
    };
    // Collected before anything is rolled again, so a 6 beside an 8 costs both their number. The
    // new values leave out 6, 7 and 8, so no new pair can arise and one pass is enough.
    std::vector<HexFaceIndex> crowded;
    for (const auto& [face, tile] : tiles)
        if (isBest(face) && std::ranges::any_of(Neighbors(face), isBest)) crowded.push_back(face);
    for (const HexFaceIndex& face : crowded)
        tiles[face].ChitValue = chit([](int value) { return value > 5 && value < 9; });
    return tiles;
}

const HexTileTable& LoadHexTileDataFromJson(const Engine::Files& files) {
    // Built at the first successful call and shared from then on; later calls don't look at
    // `files`.
    static const HexTileTable kTiles = [&] {
        const nlohmann::json board = LoadJson(files.Shipped() / "settlement/AllTiles.json");
        HexTileTable tiles;
        for (const auto& [key, entry] : board.items()) {
            HexTileData tile{.Index = ParseHex<HexFaceIndex>(key).value(),
                             .ChitValue = entry.at("ChitValue")};
            tile.Faction = HexGrid::CubeIndexToFaction(tile.Index);
            tile.Purchased = entry.at("Purchased");
            Resource::ResourceType_Parse(entry.at("Resource").get<std::string>(), &tile.Resource);
            Rpc::EarnMethod_Parse(entry.at("EarnMethod").get<std::string>(), &tile.EarnMethod);
            tiles[tile.Index] = tile;
        }
        return tiles;
    }();
    return kTiles;
}

}  // namespace Orvex
