#pragma once

#include "runtime/data/Mappings.h"
#include "settlement/scene/BoardPiece.h"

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

    void OnTapped() override;

private:
    // How far it has come before its first level.
    void SetCompletionFill(float part, bool isAnimated);

    Inject<BuildingMappings> _buildings;
    Ref<MeshRenderer> _house;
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
