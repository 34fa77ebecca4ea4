#pragma once

#include "app/screens/ScreenSignals.h"
#include "settlement/board/SettlementModel.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class OutpostSettlementPOI;

// --- Screens of a settlement. Without a place on the map they enter the nearest one, or the player's own.
inline constexpr ScreenId<MapEntity> kCommunityView{"SettlementViewUI"},
    kGoldenView{"GoldenSettlementViewUI"}, kSoloView{"SoloSettlementViewUI"};

// What the player would build, as far as that is known.
struct ToBuild {
    std::string CardId = {};
    std::optional<HexVertIndex> plot = {};
    bool isTownHall = false;
};
inline constexpr ScreenId<ToBuild> kBuildScreen{"SettlementViewUiBuildGrow"};
// A tile, a plot with what stands on it, or an outpost.
using InFocus = std::variant<HexFaceIndex, ToBuild, Ref<OutpostSettlementPOI>>;
inline constexpr ScreenId<InFocus> kFocusedView{"SettlementViewUIFocused"};
inline constexpr ScreenId<std::string> kQuickSelect{
    "BuildingContributionQuickSelect"};  // a card to recommend
inline constexpr ScreenId<HexVertIndex> kRemoveBuilding{"SettlementViewUiRemoveBuilding"};
inline constexpr ScreenId<std::string> kRoadPoints{"RoadPointsView"};  // a settlement, or none for all
inline constexpr ScreenId<> kDeckList{"SettlementViewUiDeckList"}, kDiceHarvest{"SettlementDiceHarvest"},
    kMayorLeaderboard{"SettlementMayorLeaderboard"}, kHometownInfo{"GoldenSettlementInfo"},
    kRoadView{"SettlementRoadView"}, kWorldRoadView{"WorldRoadView"}, kWorkshop{"Workshop"};

// --- The record has changed. The tables are the live ones.
struct SettlementPlotsUpdated {
    const PlotTable& UpdatedPlots;
};
struct SettlementTilesUpdated {
    const TileTable& UpdatedTiles;
};
struct SettlementTownHallUpdated {
    const Rpc::TownHallProto& UpdatedTownHallProto;
};
// After those of them that one change has brought.
struct SettlementUpdated {};
// Asks for all three again.
struct UpdateSettlementSignal {};

// --- Something on the board is selected, by the player's finger or by a button that leads there.
struct HexFaceSelectedSignal {
    HexFaceIndex Face;
    bool GoToNext = false, IsTapped = false;
};
struct HexVertSelectedSignal {
    HexVertIndex Vertex;
    bool GoToNext = false;
    std::string SuggestedCardId = {};
    bool AnyEmptyBuildPlots = false, IsTapped = false, IsIndexEmpty = false;
};
struct BuildingDestroyedSignal {
    HexVertIndex Vertex;
};

// The player takes what a building has made.
struct HarvestBuildingSignal {
    HexVertIndex Vertex;
};

// The settlement's screen is to go on with the land that can be had.
struct GrowSettlement {};

// --- The player gives something to the open settlement. Resources for a tile are dealt, then go to the
// server.
struct OnContributeActionSignal {};
struct ContributeToTileActionSignal {};
// A card becomes a building.
struct StartBuildActionSignal {};
struct FinishBuildActionSignal {};
// Cards go into what stands, until all have arrived.
struct UpgradeActionSuccessSignal {
    int Contributed = 0;
};
struct UpgradeActionSuccessAnimationDoneSignal {};

// The player wants to throw the dice for the open settlement. The button shows while somebody hears it.
struct SettlementDiceButtonSignal {};
// They are on the table, at rest, taken away as the place is out of reach, and put back.
struct DiceTossStarted {};
struct DiceTossLanded {
    int Score;
    bool HitGold;
};
struct DiceTossAborted {};
struct DiceTossFinished {
    bool RewardsCollected;
};
// While they are on the table: this is the player's first harvest, which is explained.
struct InvokeTutorial {};

// --- The server has taken a contribution.
struct ContributedToTileResponseSignal {
    const Rpc::HexTileProto& HexTileProto;
};
struct ContributedToTownHallResponseSignal {
    const Rpc::TownHallProto& UpdatedTownHall;
};

}  // namespace Orvex
