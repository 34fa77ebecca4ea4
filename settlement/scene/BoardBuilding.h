#pragma once

#include "engine/paint/TextRenderer.h"
#include "protocol/Forward.h"
#include "settlement/board/BuildingYield.h"
#include "settlement/scene/BoardPiece.h"
#include "settlement/scene/BuildPlotParticleSystem.h"

namespace Orvex {

// Carries what stands on a corner of tiles, or waits for it. Where the land ends there, a beam holds it.
class BuildingPlatform : public PlacedPiece<HexVertIndex> {
public:
    void UpdateBeam();

protected:
    void ShowPlatform(bool isOpen, FactionColor faction);

private:
    Ref<Node> _beam;
};

// What stands on a plot.
class BoardBuilding : public BuildingPlatform {
public:
    static constexpr float kLeaveSeconds = 1;
    void Show(const Rpc::BuildPlotProto& plot);
    FactionColor Faction() const { return _faction; }
    const std::string& BuildingId() const { return _buildingId; }

    // What it has made for the player: a tap takes it when it is ready.
    void ShowYield(const BuildingYield& yield);
    const BuildingYield& Yield() const { return _yield; }
    // Over the roof, for a moment that the player waits for.
    void ShowTime(const std::string& text);

    void ShowFocus() override;
    void OnTapped() override;

private:
    // How far it has come before its first level.
    void SetCompletionFill(float part, bool isAnimated);
    Node& AddSign(const glm::vec3& at, float pitch);

    Ref<MeshRenderer> _house;
    // Above the roof: what it makes is ready, or has come so far.
    Ref<Node> _sign, _progress, _made;
    Ref<TextRenderer> _time;
    BuildingYield _yield;
    FactionColor _faction{};
    std::string _buildingId;
    Tween _fill;
};

// A free plot on which the player may build.
class BuildPlot : public BuildingPlatform {
public:
    static constexpr float kLeaveSeconds = 0.2f;
    void Show(FactionColor faction);
    BuildPlotParticleSystem& Rays() const { return *_rays; }
    void OnTapped() override;

private:
    Ref<BuildPlotParticleSystem> _rays;
};

}  // namespace Orvex
