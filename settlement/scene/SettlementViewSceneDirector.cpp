/*
 * Turns a moment of a settlement visit into a camera move. Play looks the shot up in a table,
 * checks whether it may run now, sets the tint and the darkness, and gives the camera points to
 * fit into a part of the screen. The victory point sequence goes through the same Play, so the
 * shot it records also decides which taps move the camera meanwhile.
 */
#include "settlement/scene/SettlementViewSceneDirector.h"

#include "engine/ui/Canvas.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "runtime/media/SoundManager.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/VpBanner.h"
#include "world/effects/VictoryPoints.h"

namespace Orvex {

namespace {

using enum SettlementShot;
using View = BoardCamera::View;

enum class Tint { Keep, Own, None };

// Around each target so much has to show, to the sides and above; in what part of the screen, with how much
// darkness around what is in focus.
struct Shot {
    SettlementShot shot;
    View view;
    float around, above;
    float seconds;
    Tint tint;
    float dark;
    bool isPan;  // the player may look around from here
};

constexpr View kPanelBelow{.pitch = 36, .low = {0.1f, 0.56f}, .high = {0.9f, 0.9f}};
constexpr View kWholeScreen{.pitch = 44, .low = {0.08f, 0.22f}, .high = {0.92f, 0.84f}};
// Play uses the row it finds without a check, so each value of SettlementShot needs one here.
constexpr Shot kShots[] = {
    {SettlementViewDefault, {}, 0, 0, 0.5f, Tint::Own, 0, true},
    {FocusBuildingSelected, kPanelBelow, 9, 12, 0.5f, Tint::Own, 0.55f, false},
    {FocusPlotSelected, kPanelBelow, 14, 8, 0.5f, Tint::Own, 0.55f, true},
    {FocusTownhallSelected, kPanelBelow, 11, 20, 0.5f, Tint::Own, 0.55f, false},
    {FocusEmptyBuildPlots, kWholeScreen, 12, 8, 0.5f, Tint::Own, 0.55f, true},
    {FocusGrowPlots, kWholeScreen, 11, 4, 0.5f, Tint::Own, 0.55f, true},
    {FocusGrowPlotSelected, kPanelBelow, 12, 6, 0.5f, Tint::Keep, 0.55f, false},
    {GrowPlotContributionComplete,
     {.pitch = 42, .low = {0.1f, 0.3f}, .high = {0.9f, 0.75f}},
     16,
     14,
     0.5f,
     Tint::Keep,
     0.3f,
     false},
    {ContributionCompleteStart, kWholeScreen, 16, 14, 0.5f, Tint::Keep, 0.55f, false},
    {ContributionCompleteZoomedOutVP, kWholeScreen, 45, 24, 0.8f, Tint::None, 0, false},
    {ContributionCompleteZoomedIn, kPanelBelow, 11, 12, 0.8f, Tint::Keep, 0.55f, false},
    {ContributionCompleteZoomedInTownHall, kPanelBelow, 13, 22, 0.8f, Tint::Keep, 0.55f, false},
    {ContributionCompleteZoomedOutTownHall, kWholeScreen, 45, 24, 0.8f, Tint::None, 0, false},
};

// A shot that frames one thing keeps those that only follow the player's finger away.
bool GivesWay(SettlementShot shot, std::optional<SettlementShot> last) {
    // The cases fall through: the hall gives way to itself, to the zoom on the town hall and to
    // the zoomed-out victory points, a plot to the last two, a building to the last one only.
    switch (shot) {
        case FocusTownhallSelected:
            if (last == FocusTownhallSelected) return true;
            [[fallthrough]];
        case FocusPlotSelected:
            if (last == ContributionCompleteZoomedInTownHall) return true;
            [[fallthrough]];
        case FocusBuildingSelected:
            return last == ContributionCompleteZoomedOutVP;
        default:
            return false;
    }
}

}  // namespace

void SettlementViewSceneDirector::Play(SettlementShot which, std::span<const glm::vec3> targets, bool skip) {
    if (!_scene->IsOpen() || targets.empty()) return;
    const Shot& shot = *std::ranges::find(kShots, which, &Shot::shot);
    // Relies on the order of the enum: its first four values, up to the town hall, count as
    // following the finger.
    const bool followsFinger = which <= FocusTownhallSelected;
    if ((followsFinger && DontPlayFocusPlotSelected) || GivesWay(which, _lastShot)) return;
    if (!shot.isPan) {
        _lastShot = which;
        _lastTarget = targets[0];
    }
    if (shot.tint != Tint::Keep)
        _scene->FocusFaction(shot.tint == Tint::Own ? _scene->PlayerFaction() : Faction::TEST_FACTION);
    _scene->Light().Darken(shot.dark);

    std::vector<glm::vec3> points;
    for (const glm::vec3& target : targets) {
        // A ring around the target and one point above it: for FocusBuildingSelected 9 away in
        // each direction and 12 up. Normalizing keeps the distance independent of the size of a
        // tile.
        for (const HexFaceIndex& way : HexGrid::Directions)
            points.push_back(target + glm::normalize(ToWorldPosition(way)) * shot.around);
        points.push_back(target + glm::vec3(0, shot.above, 0));
    }
    View view = shot.view;
    // This can only lower the limits: kPanelBelow goes from 0.56 and 0.9 to 0.48 and 0.72, while
    // kWholeScreen keeps its 0.22 and has just its top cut from 0.84 to 0.72.
    if (_model->Kind().isSmall) {  // the guide speaks above
        view.low.y = std::min(view.low.y, 0.48f);
        view.high.y = std::min(view.high.y, 0.72f);
    }
    _scene->View().Frame(points, view, skip ? 0 : shot.seconds);
}

Task<> SettlementViewSceneDirector::OnContributedVPVisuals(glm::vec3 building, float rewardVp, bool isBonus,
                                                           int64_t score) {
    // Rounds to the nearest whole: 0.4 gives 0 and ends here, 0.5 already gives 1.
    const int count = int(std::lround(rewardVp));
    if (count < 1 || !_scene->IsOpen()) co_return;
    PlayingVPVisuals = true;
    _sound->PlaySfx("st_victory_points_card_anim_start");
    _sound->PlaySfx("st_victory_points_award_anim");
    // Recorded as the last shot, this makes GivesWay turn away buildings, plots and the hall until
    // the rebound plays the next one.
    Play(ContributionCompleteZoomedOutVP, glm::vec3(0));
    const Faction::FactionColor faction = _scene->PlayerFaction();
    VPExplosionVFX points{.faction = faction, .vpCount = count, .isBonus = isBonus};
    points.isIntroTutorial = _model->IsIntroTutorial();
    points.from = _scene->ToWorld(building);
    points.to.viewport = {0.5f, 0.92f};
    Ref<VpBanner> banner;
    if (faction) {
        banner = _effects->Front().Host().Create<VpBanner>();
        banner->Enter(faction, score);
        points.to.element = banner->ScoreOf(faction)->Transform();
    }
    // Play takes points of the board, so the position is passed on as it came, while points.from
    // needs the world's.
    points.rebound = [this, building] { Play(ContributionCompleteZoomedIn, building); };
    points.arrived = [this, banner, faction] {
        _sound->PlaySfx("st_victory_points_award_anim_score");
        if (banner) banner->IncrementScore(faction);
    };
    // Qualified because the member Play hides the free function. The flag and the banner stay
    // until the effect has ended.
    co_await Orvex::Play(*_effects, std::move(points));
    if (banner) banner->Leave();
    PlayingVPVisuals = false;
}

void SettlementViewSceneDirector::Reset() {
    // A shot left over from one settlement could otherwise hold back the first tap in the next.
    _lastShot.reset();
    DontPlayFocusPlotSelected = PlayingVPVisuals = false;
}

}  // namespace Orvex
