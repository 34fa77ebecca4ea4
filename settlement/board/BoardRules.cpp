/*
 * Answers what a player may build, buy and contribute on a settlement's board, without changing
 * anything. The answers depend on the kind of settlement: a shared one is split into sectors by
 * faction and grows in rings around the town centre, one that pays in gold offers a single tile at
 * a time, and a solo one offers none. Tiles and plots are read from the model at each call, and a
 * missing record counts as not bought or not built on.
 */
#include "settlement/board/BoardRules.h"

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/SettlementInfo.pb.h"

namespace Orvex::BoardRules {

constexpr HexFaceIndex kTownCenter;

bool IsBuildPlot(const HexVertIndex& vertex) {
    return vertex.Side == HexVertSide::L && !std::ranges::count(Touches(vertex), kTownCenter);
}

// These are right corners, which IsBuildPlot refuses, so BuildableVerts compares with this plot
// instead of asking both.
HexVertIndex TutorialPlot(FactionColor faction) {
    using enum HexVertSide;
    switch (faction) {
        case Faction::RED:
            return {-2, 3, -1, R};
        case Faction::BLUE:
            return {-2, -1, 3, R};
        case Faction::YELLOW:
            return {2, -1, -1, R};
        default:
            return {};
    }
}

std::vector<HexVertIndex> BuildableVerts(const SettlementModel& settlement) {
    const FactionColor own = settlement.PlayerFaction();
    std::vector<HexVertIndex> free;
    for (const auto& [face, tile] : settlement.Tiles()) {
        if (!tile.purchased() || face == kTownCenter || (own && tile.faction() != own)) continue;
        for (const HexVertIndex& corner : Corners(face)) {
            const Rpc::BuildPlotProto* plot = settlement.Plot(corner);
            // A plot without a record is free. One with a record is taken by a building or, if the
            // player has a faction, by another faction's claim; a plot with no faction set stays
            // open.
            const bool isTaken =
                plot && (!plot->building_id().empty() || (own && plot->faction() && plot->faction() != own));
            const bool isPlot =
                settlement.IsIntroTutorial() ? corner == TutorialPlot(own) : IsBuildPlot(corner);
            // Neighbouring tiles share corners, so the same plot can turn up more than once.
            if (isPlot && !isTaken && !std::ranges::count(free, corner)) free.push_back(corner);
        }
    }
    return free;
}

// The neighbour's sector follows from its position, not from the faction in its record. The middle
// of the board lies in no sector, so for a set faction the town centre doesn't count as the bought
// neighbour.
bool CanContributeToTile(const TileTable& tiles, const HexFaceIndex& tile, FactionColor faction) {
    return std::ranges::any_of(Neighbors(tile), [&](const HexFaceIndex& face) {
        const auto neighbor = tiles.find(face);
        return neighbor != tiles.end() && neighbor->second.purchased() &&
               (!faction || HexGrid::CubeIndexToFaction(face) == faction);
    });
}

// In a faction's town, from the outermost ring on; either those beside what it has or the others.
static std::vector<HexFaceIndex> UnboughtTiles(const SettlementModel& settlement, bool isInReach) {
    std::vector<HexFaceIndex> faces;
    const FactionColor own = settlement.PlayerFaction();
    // A town hall of level 2 opens rings 3, 2 and 1, in this order.
    for (int radius = settlement.TownHall().level() + 1; radius > 0; --radius)
        for (const HexFaceIndex& face : OrvexMath::CubeRing(kTownCenter, radius)) {
            const Rpc::HexTileProto* tile = settlement.Tile(face);
            if (!(tile && tile->purchased()) && HexGrid::CubeIndexToFaction(face) == own &&
                CanContributeToTile(settlement.Tiles(), face, own) == isInReach)
                faces.push_back(face);
        }
    return faces;
}

std::vector<HexFaceIndex> PurchasableTiles(const SettlementModel& settlement) {
    if (settlement.Kind().isShared) return UnboughtTiles(settlement, true);
    std::vector<HexFaceIndex> faces;
    if (settlement.Kind().paysInGold) {
        // Takes the unbought tile with the lowest level; among equals the first in the table
        // stays.
        const Rpc::HexTileProto* next = nullptr;
        for (const auto& [face, tile] : settlement.Tiles())
            if (!tile.purchased() && (!next || tile.level() < next->level())) next = &tile;
        if (next) faces.emplace_back(next->index());
    }
    return faces;
}
std::vector<HexFaceIndex> LaterTiles(const SettlementModel& settlement) {
    return settlement.Kind().isShared ? UnboughtTiles(settlement, false) : std::vector<HexFaceIndex>();
}

int Radius(const SettlementModel& settlement) {
    // One ring more than UnboughtTiles goes through, so the board extends past what can be bought.
    if (!settlement.Kind().paysInGold) return settlement.TownHall().level() + 2;
    const auto bought =
        std::ranges::count_if(settlement.Tiles(), [](const auto& entry) { return entry.second.purchased(); });
    // Up to 6 bought tiles give 3, and the seventh gives 4.
    return bought + 1 < 8 ? 3 : 4;
}

Contributions ContributionsTo(const SettlementModel& settlement, const HexFaceIndex& face) {
    const bool isShared = settlement.Kind().isShared;
    if (face == kTownCenter) {
        const Rpc::TownHallProto& hall = settlement.TownHall();
        return isShared ? Contributions{hall.contributed(), std::max(hall.required_contributions(), 1)}
                        : Contributions{};
    }
    const Rpc::HexTileProto* tile = settlement.Tile(face);
    const int made = tile ? tile->contributed() : 0;
    if (!isShared) return {made, 1};
    // The record knows it for each ring from the second on, newer ones for each tile.
    const auto& rings = settlement.Record().tile_contribution_at_level();
    // The list starts with the second ring: distance 2 reads entry 0. Distance 1 gives -1 and,
    // like rings beyond the list, falls back to the tile's own number, or to 1 without a tile.
    const int ring = OrvexMath::CubeDistance(face, kTownCenter) - 2;
    const int needed = ring >= 0 && ring < rings.size() ? rings[ring]
                       : tile                           ? tile->required_contributions()
                                                        : 1;
    return {made, std::max(needed, 1)};
}

std::optional<int> SpecialTradeRate(const SettlementModel& settlement) {
    const auto& rates = settlement.ExchangeRates();
    // With a usual rate of 4 and offers of 4, 4, 3, 4 and 4 the result is 3; if all are 4 there is
    // none.
    const int best = std::min({rates.brick(), rates.lumber(), rates.grain(), rates.ore(), rates.wool()});
    return best > 0 && best < settlement.Kind().exchangeRate ? std::optional(best) : std::nullopt;
}

}  // namespace Orvex::BoardRules
