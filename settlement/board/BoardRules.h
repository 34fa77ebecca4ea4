#pragma once

#include "settlement/board/SettlementModel.h"

// What a player may do on a board.
namespace Orvex::BoardRules {

// Buildings stand on left corners of tiles that don't touch the town centre: no two of them are neighbours.
bool IsBuildPlot(const HexVertIndex& vertex);
// In the town where the game begins, each faction has one place to build.
HexVertIndex TutorialPlot(FactionColor faction);
// Free ones on the player's own ground.
std::vector<HexVertIndex> BuildableVerts(const SettlementModel& settlement);

// One of its neighbours is bought, and lies in the faction's sector (for the unset one, anywhere).
bool CanContributeToTile(const TileTable& tiles, const HexFaceIndex& tile, FactionColor faction);
// What the player may buy now, the outermost first. In a hometown one tile after another, in a solo
// settlement none.
std::vector<HexFaceIndex> PurchasableTiles(const SettlementModel& settlement);
// Those of the player's faction that come after them, as far as the town centre reaches.
std::vector<HexFaceIndex> LaterTiles(const SettlementModel& settlement);
// How far from the middle the board reaches.
int Radius(const SettlementModel& settlement);

// Contributions to a tile or, for the middle, to the town hall: those made and those needed, at least 1.
struct Contributions {
    int made = 0, needed = 1;
};
Contributions ContributionsTo(const SettlementModel& settlement, const HexFaceIndex& tile);

// The bank's best offer, if it is better than what is usual: so many cards for one.
std::optional<int> SpecialTradeRate(const SettlementModel& settlement);

}  // namespace Orvex::BoardRules
