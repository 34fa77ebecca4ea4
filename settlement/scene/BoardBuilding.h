#pragma once

#include "engine/render/TextRenderer.h"
#include "runtime/data/Mappings.h"
#include "settlement/board/BuildingYield.h"
#include "settlement/scene/BoardPiece.h"
#include "world/effects/CollectibleTokenVisuals.h"

namespace Orvex::Rpc {
class BuildPlotProto;
}

namespace Orvex {

// What stands on a plot, with the platform below it.
class BoardBuilding : public PlacedPiece<HexVertIndex> {
public:
    void Show(const Rpc::BuildPlotProto& plot);
    FactionColor Faction() const { return _faction; }
    const std::string& BuildingId() const { return _buildingId; }

    // What it has made for the player: a tap takes it when it is ready.
    void ShowYield(const BuildingYield& yield);
    // Over the roof, for a moment that the player waits for.
    void ShowTime(const std::string& text);
    // Carries it to the player.
    CollectibleTokenVisuals& Tokens() { return Host().GetOrAdd<CollectibleTokenVisuals>(); }

    void OnTapped() override;

private:
    // How far it has come before its first level.
    void SetCompletionFill(float part, bool isAnimated);

    Inject<BuildingMappings> _buildings;
    Ref<MeshRenderer> _house;
    Ref<Node> _sign;  // above the roof, when it is ready
    Ref<TextRenderer> _time;
    BuildingYield _yield;
    FactionColor _faction{};
    std::string _buildingId;
    Tween _fill;
};

// A free plot on which the player may build.
class BuildPlot : public PlacedPiece<HexVertIndex> {
public:
    void Show(FactionColor faction);
    void OnTapped() override;
};

}  // namespace Orvex
