#pragma once

#include <span>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class Effects;
class SettlementModel;
class SettlementScene;
class SoundManager;

// What the camera shows, and so where panels have room.
enum class SettlementShot {
    SettlementViewDefault,  // the player's own ground
    FocusBuildingSelected,
    FocusPlotSelected,
    FocusTownhallSelected,
    FocusEmptyBuildPlots,
    FocusGrowPlots,
    FocusGrowPlotSelected,
    GrowPlotContributionComplete,
    ContributionCompleteStart,
    ContributionCompleteZoomedOutVP,
    ContributionCompleteZoomedIn,
    ContributionCompleteZoomedInTownHall,
    ContributionCompleteZoomedOutTownHall,
};

// Frames the moments of a visit to a settlement.
class SettlementViewSceneDirector : public Service {
public:
    // Targets are points of the board. Some shots give way to a celebration that goes on.
    void Play(SettlementShot shot, std::span<const glm::vec3> targets, bool skip = false);
    void Play(SettlementShot shot, const glm::vec3& target, bool skip = false) {
        Play(shot, std::span(&target, 1), skip);
    }

    // Medallions rise from a building, and the camera with them; each adds one to the score that the faction
    // had before, where they end. Less than a point shows nothing.
    Task<> OnContributedVPVisuals(glm::vec3 building, float rewardVp, bool isBonus, int64_t score);

    // While a celebration leads the camera.
    bool DontPlayFocusPlotSelected = false, PlayingVPVisuals = false;
    const glm::vec3& LastTargetPosition() const { return _lastTarget; }
    // The next settlement begins anew.
    void Reset();

private:
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<Effects> _effects;
    Inject<SoundManager> _sound;
    std::optional<SettlementShot> _lastShot;  // of those that frame a single thing
    glm::vec3 _lastTarget{0};
};

}  // namespace Orvex
