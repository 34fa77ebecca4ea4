#pragma once

#include "settlement/scene/BoardPiece.h"

namespace Orvex {

class Deals;
class HarvestApi;
class SettlementScene;
class SoundManager;
class TreasureMaps;

// The treasure of a settlement to which a map of the player's leads, on a free tile of its board: without a
// camera, a tap opens it.
class TreasureHunterChest : public PlacedPiece<HexFaceIndex> {
public:
    class Factory;

    bool IsOpening() const { return _opening.Running(); }
    void OnCreate() override;
    void OnTapped() override;

private:
    Task<> Open();

    Inject<Deals> _deals;
    Inject<HarvestApi> _harvestApi;
    Inject<SoundManager> _sound;
    Ref<Node> _lid;
    Task<> _opening;
};

// Puts it there, and elsewhere when the settlement grows.
class TreasureHunterChest::Factory : public Service {
public:
    void OnCreate() override;

private:
    Task<> Refresh();
    bool IsFree(const HexFaceIndex& face) const;
    HexFaceIndex FreeTile() const;

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _settlement;
    Inject<TreasureMaps> _maps;
    Ref<TreasureHunterChest> _chest;
};

}  // namespace Orvex
