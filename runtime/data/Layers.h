#pragma once

// What a node counts as for cameras and physics: `node.SetLayer(Layers::Player, true)`,
// `Physics::Mask(Layers::Terrain)`.
namespace Orvex::Layers {

enum : int {
    Default,
    Terrain,
    InvalidPlacementTerrain,
    InvalidPlacementObject,
    ParkPlay,
    Player,
    UI,
    ui2,
    MinigameDice,
    DailyDiceTossTarget,
    SettlementViewDice,
    StreetColliders = 25,
};

}  // namespace Orvex::Layers
