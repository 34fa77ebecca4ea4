/*
 * Walks the player through rewards already granted, one panel at a time, by steering camera,
 * light, chits and sounds from coroutines. PlayHarvestRewards sends a throw either to the harvest,
 * which visits faces from left to right, or to the robber, who visits two factions; a tapped
 * building has its own shorter routine. What has been shown gathers in _due and turns into flying
 * tokens once a panel is answered, or all together at the end when the player wants everything at
 * once. Each routine fires RewardsStarted before it shows anything and RewardsFinsihed at its end,
 * and then the component destroys itself.
 */
#include "settlement/harvest/SettlementViewRewardsController.h"

#include "app/screens/Screen.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/RenderQuality.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/harvest/RewardSettings.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/harvest/RobberJumper.h"
#include "settlement/harvest/SettlementViewResourcePieceSpawner.h"
#include "settlement/harvest/SettlementViewRewardsCollectUi.h"
#include "world/effects/Celebrations.h"

namespace Orvex {

using namespace RewardSettings;
using Inventory::BuildingRewardsProto;
using Inventory::RewardsProto;

// kCameraSeconds is both how long a camera move takes and how long the routines wait for it, so
// the two stay in step.
static constexpr float kCameraSeconds = 0.5f, kTokensApart = 0.01f;
static constexpr InventoryButtonPeepSignal kPeep{3, 15};

// Lies over the settlement while a building is emptied: the town's buttons are away.
class SettlementSpecialBuildingHarvest : public Screen {
    void OnCreate() override {
        On<RewardsFinsihed>([this] { GoBack(); });
    }
    // Stays empty so that the back key can't take this screen away while a panel still waits for
    // its answer. It goes with RewardsFinsihed, or with the close signal from OnDestroy.
    void OnBackKey() override {}
};
static constexpr ScreenId<> kSpecialHarvest{"SettlementSpecialBuildingHarvest"};
static const ShownBy<SettlementSpecialBuildingHarvest> kRow{kSpecialHarvest, {.behind = Behind::World}};

Ref<SettlementViewRewardsController> SettlementViewRewardsController::Create(Container& scope) {
    return scope.Get<Node>().Create<SettlementViewRewardsController>();
}

// The group made here is what PlayHarvestExit fades, so it has to exist before a presentation can
// end.
void SettlementViewRewardsController::OnJoin() {
    constexpr int kOverScreens = 10;
    Host().GetOrAdd<Canvas>().SetOrder(kOverScreens);
    _group = Host().GetOrAdd<CanvasGroup>();
}

void SettlementViewRewardsController::OnCreate() {
    // Keeps the old value while switching focus off; OnDestroy puts it back, however the
    // presentation ends.
    _couldFocus = std::exchange(_scene->CanFocus, false);
    // A deadline of 0 has always passed, so a tap ends a running Pause on its next check. A tap
    // between pauses has no effect, as the next Pause sets its own deadline.
    _skipArea->Pressed.Add(*this, [this](const Touch&) { _delayTime = 0; });
    _leadChit->Hide();
    On<Orvex::InvokeTutorialUpdateChit>(
        [this](const auto& signal) { InvokeTutorialUpdateChit(signal.ShowWild); });
    On<InvokeTutorialGiveRewards>([this] { _lesson->TransitionSettlementOverview(); });
    On<EndTutorial>([this] { _tutorialComplete = true; });
}
void SettlementViewRewardsController::OnUpdate() {
    // Leaving the settlement ends everything here, even in the middle of a routine, which is why
    // the clean-up sits in OnDestroy and not at the end of the routines.
    if (!_scene->IsOpen()) Host().Destroy();
}
void SettlementViewRewardsController::OnDestroy() {
    // The robber is created under the board and not under this host, so he doesn't go along with
    // it by himself.
    if (_robber) _robber->Host().Destroy();
    _skip->StopSkipping();
    _scene->CanFocus = _couldFocus;
    if (_special) Fire(CloseScreenSignal{kSpecialHarvest});  // the town may have been left
}

// The deadline lives in a member so that the tap handler can reach it: at game time 40 a pause of
// 2 seconds waits for 42, unless a tap sets it to 0. There is one deadline for the whole
// component, so two pauses must not overlap.
Task<> SettlementViewRewardsController::Pause(float seconds) {
    _delayTime = Loop().clock.gameTime + seconds;
    co_await Until([this] { return Loop().clock.gameTime >= _delayTime; });
    Fire(InventoryButtonPeepSignal{});  // what comes next needs the place
}

SettlementViewRewardsCollectUi& SettlementViewRewardsController::AddPanel() {
    return _collect->Host().Create<SettlementViewRewardsCollectUi>();
}

bool SettlementViewRewardsController::ShowJuiceVFX() const {
    return _quality->CurrentPerformanceQualityTier() >= PerformanceQualityTier::Medium;
}

void SettlementViewRewardsController::Play(const Due& due) {
    _tokens->SpawnRewardTokens({due.reward}, kTokensApart);
    // The piece may be missing, and then only the tokens fly. The namespace has to be spelled out
    // because the member Play hides the free function.
    if (due.from && ShowJuiceVFX()) Orvex::Play(*_effects, JuiceVFX{.at = due.from->Host().Position()});
}
// Takes the list by value, since the coroutine outlives the expression that hands it over. With no
// time apart it still plays one reward per frame and not all in the same one.
Task<> SettlementViewRewardsController::PlayRewardsOverTime(std::vector<Due> due, float apart) {
    for (const Due& one : due) {
        Play(one);
        if (apart > 0)
            co_await Seconds(apart);
        else
            co_await NextFrame();
    }
}

// --- A throw

Task<> SettlementViewRewardsController::PlayHarvestRewards(int diceValue, HarvestTables rewards,
                                                           Lesson lesson) {
    const bool isSeven = diceValue == 7, isShared = _model->Kind().isShared;
    // A town without factions has no robber, so a seven is harvested there like any other throw
    // and shown as 1. A seven in a shared town keeps its value and takes the branch below.
    _diceValue = isSeven && !isShared ? 1 : diceValue;
    _leadChit->SetValue(_diceValue);
    if (isSeven && isShared) {
        _scene->Light().Clear();
        _sound->PlaySfx("st_robber_appear");
        co_await _robberNotice->Show();
        _sound->PlaySfx("st_robber_whosh_away");
        co_await RobRewardsRoutine(std::move(rewards));
    } else {
        co_await HarvestRewardsRoutine(std::move(rewards), lesson);
    }
}

Task<> SettlementViewRewardsController::HarvestRewardsRoutine(HarvestTables rewards, Lesson lesson) {
    Fire(RewardsStarted{});
    // One reward alone doesn't offer the button: a tile without buildings counts 1, a tile with
    // one building counts 2 and passes. During a lesson it is never offered.
    _canCollectAll = !lesson && rewards.tiles.size() + rewards.buildings.size() > 1 && CanCollectAll();
    if (lesson) co_await Teach(lesson);
    const Faces faces = FromLeftToRight(rewards);
    if (!faces.empty()) {
        _skip->AllowSkipping();
        std::vector<Node*> tiles;
        // A face can have a reward without a tile in the scene; it is left out of the light here
        // but still visited later.
        for (const HexFaceIndex& face : faces)
            if (HexTile* tile = _scene->GetTile(face)) tiles.push_back(&tile->Host());
        _scene->Light().SetFocus(tiles);
        if (!lesson) co_await PlayHarvestEnter();
        co_await LineUpChits(faces);
        // Skipping covers only the introduction. From here on the panels wait for the player's own
        // answer.
        _skip->StopSkipping();
    }
    for (size_t i = 0; i < faces.size(); ++i) {
        // A missing chit costs only its highlight and the wait. The visit below comes either way,
        // so no reward is left out.
        if (i < _chits->Count()) {
            _chits->FocusOnChitUi(i);
            co_await Seconds(float(i) * RewardChits::DelayOf(faces.size()));
        } else {
            Log::Error(
                Format("Trying to focus on tile at index {0}. But _chitContainer only has  {1} children.", i,
                       _chits->Count()));
        }
        co_await VisitHarvested(rewards, faces[i]);
    }
    // Without this step the rewards that piled up in _due after the player chose to take all would
    // never be played.
    if (_collectAll) co_await PlayCollected(faces);
    // Only starts the fade, which destroys the host when it is done. The signal therefore goes out
    // while the panel is still fading.
    PlayHarvestExit();
    Fire(RewardsFinsihed{});
    co_await NextFrame();
}

// Takes 0.5 + 0.35 + 0.6 = 1.45 seconds in all. The chit is shrunk to nothing before it pops, so
// that it grows from zero.
Task<> SettlementViewRewardsController::PlayHarvestEnter() {
    constexpr float kPause = 0.5f, kPop = 0.35f, kStay = 0.6f;
    _sound->PlaySfx("hd_chit_reveal");
    co_await Seconds(kPause);
    _leadChit->Show();
    _leadChit->Host().SetLocalScale(glm::vec3(0));
    co_await Scale(_leadChit->Host(), glm::vec3(1), kPop).SetEase(Ease::OutBack);
    co_await Seconds(kStay);
}

// Needs a lesson that is set; the caller checks it. The flag is not reset, so an EndTutorial that
// came earlier ends the wait at once.
Task<> SettlementViewRewardsController::Teach(Lesson lesson) {
    const auto [red, yellow] = *lesson;
    _lesson->Init(red, yellow);
    co_await Until([this] { return _tutorialComplete; });
}
void SettlementViewRewardsController::InvokeTutorialUpdateChit(bool showWild) {
    constexpr float kSeconds = 0.5f;
    _leadChit->Show();
    _leadChit->SetValue(showWild ? 0 : _diceValue);
    // A second chit with the same value lies over the first, grows to double size and fades out
    // within half a second. It is destroyed only when the fade is complete, since both animations
    // still use it.
    auto& flash = _leadChit->Host().Create<ChitUi>();
    flash.SetValue(_leadChit->Value());
    Scale(flash.Host(), glm::vec3(2), kSeconds).SetEase(Ease::OutCubic);
    Fade(flash, 0, kSeconds).SetEase(Ease::OutCubic).OnComplete([&flash] { flash.Host().Destroy(); });
}

Task<> SettlementViewRewardsController::LineUpChits(Faces faces) {
    Eye().FocusOnTiles(faces, IntroCameraOffset);
    // The fade isn't awaited: it runs beside the camera move, and the one wait below covers it.
    Fade(*_leadChit, 0, kCameraSeconds);
    co_await Seconds(kCameraSeconds);
    co_await _chits->PlayChitFly(std::move(faces));
}

void SettlementViewRewardsController::PlayHarvestExit() {
    constexpr float kFade = 0.25f;
    Fade(*_group, 0, kFade).OnComplete([this] { Host().Destroy(); });
}

// The tables are only referenced, so the caller has to keep them until the visit is over. Each
// reward enters _due before its panel is asked; once all is to be collected, the visit only
// gathers and neither shows a panel nor moves the light.
Task<> SettlementViewRewardsController::VisitHarvested(const HarvestTables& rewards, HexFaceIndex face) {
    if (HexTile* tile = _scene->GetTile(face)) {
        const BuildingRewardsProto& reward = rewards.tiles.at(face);
        _due.push_back({reward, *tile});
        if (!_collectAll) {
            _scene->Light().SetFocus(tile->Host());
            Eye().FocusOnPosition(_model->PlayerFaction(), tile->RestingPlace(), TileCameraOffset,
                                  kCameraSeconds);
            SettlementViewRewardsCollectUi& panel = AddPanel();
            panel.SetTile(reward);
            co_await Take(panel, DelayAfterTileCollect);
        }
    }
    for (const HexVertIndex& corner : Corners(face)) {
        BoardBuilding* building = _scene->GetBuilding(corner);
        const Building::BuildingProto* plan = PlanOf(corner);
        // A corner counts only with a piece in the scene, a known plan and a reward. The calls
        // below dereference the plot and the plan without asking again.
        if (!building || !plan || !rewards.buildings.contains(corner)) continue;
        const BuildingRewardsProto shown = ShownReward(rewards, corner);
        _due.push_back({shown, *building});
        if (_collectAll) continue;
        std::vector<Node*> lit{&building->Host()};
        if (HexTile* tile = _scene->GetTile(face)) lit.push_back(&tile->Chit());
        _scene->Light().SetFocus(lit);
        SettlementViewRewardsCollectUi& panel = AddPanel();
        panel.SetBuilding(*_model->Plot(corner), *plan, shown);
        co_await Take(panel, DelayAfterBuildingCollect);
    }
}

// Whoever wants all at once gets it in the end.
Task<> SettlementViewRewardsController::Take(SettlementViewRewardsCollectUi& panel, float pause) {
    const auto answer = co_await panel.Ask(_canCollectAll);
    // Once set it stays set, so every later visit of this throw skips its panel.
    _collectAll |= answer == SettlementViewRewardsCollectUi::AllCollected;
    // Leaves _due untouched, so the reward just shown is played with the rest in PlayCollected.
    if (_collectAll) co_return;
    for (const Due& due : std::exchange(_due, {})) Play(due);
    Fire(kPeep);
    co_await Pause(pause);
}

Task<> SettlementViewRewardsController::PlayCollected(Faces faces) {
    constexpr float kAboveMiddle = 0.175f;
    Eye().FocusOnTiles(faces, CollectAllCameraOffset, kAboveMiddle);
    std::vector<Node*> lit;
    // Neighbouring faces share corners, so the same building can stand in _due more than once; it
    // is lit a single time.
    for (const Due& due : _due)
        if (due.from && !std::ranges::count(lit, &due.from->Host())) lit.push_back(&due.from->Host());
    _scene->Light().SetFocus(lit);
    Fire(kPeep);
    co_await PlayRewardsOverTime(std::exchange(_due, {}), CollectAllEffectsDelay);
    co_await Pause(DelayAfterAllCollect);
}

bool SettlementViewRewardsController::CanCollectAll() const {
    const auto level = _inventory->Held().Get<Inventory::PlayerStatsProto>().level();
    // Reaching the level is enough: with 5 required, level 5 may collect all and level 4 may not.
    return uint32_t(level) >= _gameMaster->SettlementHarvestAllRequiredLevel();
}

SettlementViewRewardsController::Faces SettlementViewRewardsController::Rewarded(
    const HarvestTables& rewards) const {
    Faces faces;
    // Goes by the model's tiles and not by the table, so the order is the model's and a reward for
    // a face that the model doesn't have is dropped.
    for (const auto& [face, tile] : _model->Tiles())
        if (rewards.tiles.contains(face)) faces.push_back(face);
    return faces;
}
SettlementViewRewardsController::Faces SettlementViewRewardsController::FromLeftToRight(
    const HarvestTables& rewards) const {
    constexpr float kLast = 10;  // what doesn't stand on the board
    Faces faces = Rewarded(rewards);
    const auto place = [this](const HexFaceIndex& face) {
        const HexTile* tile = _scene->GetTile(face);
        return tile ? _scene->View().Lens().WorldToViewport(tile->Host().Position()).x : kLast;
    };
    // Tiles at 0.7, 0.2 and 0.5 are visited as 0.2, 0.5, 0.7. Equal places, such as several faces
    // without a tile, keep the model's order.
    std::ranges::stable_sort(faces, {}, place);
    return faces;
}

// Null when there is no plot at that corner, so callers have to check before they use it.
const Building::BuildingProto* SettlementViewRewardsController::PlanOf(const HexVertIndex& plot) const {
    const Rpc::BuildPlotProto* record = _model->Plot(plot);
    return record ? _buildings->GetBuildingProto(record->building_id()) : nullptr;
}
// The corner must have a reward and a plan, which VisitHarvested makes sure of before it calls.
BuildingRewardsProto SettlementViewRewardsController::ShownReward(const HarvestTables& rewards,
                                                                  const HexVertIndex& plot) const {
    const auto isDiceGame = [this](const std::string& id) {
        const auto* card = _cards->GetCardProtoById(id);
        return card && card->type() == Card::MINIGAME_CARD;
    };
    return Combined(rewards.buildings.at(plot), PlanOf(plot)->on_roll_size(), isDiceGame);
}

// --- A seven: the robber brings something from each of the others

Task<> SettlementViewRewardsController::RobRewardsRoutine(HarvestTables rewards) {
    Fire(RewardsStarted{});
    _scene->FocusFaction({});
    _scene->Light().Clear();
    _skip->AllowSkipping();
    const Faces faces = Rewarded(rewards);
    Eye().FocusOnTiles(faces, IntroCameraOffset);
    co_await Seconds(kCameraSeconds);

    const FactionColor own = _model->PlayerFaction();
    // The factions form a ring: for YELLOW the next one wraps round to 1, and for RED the previous
    // one wraps round to YELLOW.
    const auto next = FactionColor(own % Faction::YELLOW + 1);
    const auto previous = FactionColor(own <= Faction::RED ? int(Faction::YELLOW) : own - 1);
    _robber = _scene->Board().Create<RobberJumper>();
    co_await VisitTile(next, faces, rewards);
    _robber->JumpOut();
    co_await Pause(DelayAfterAllCollect);
    co_await VisitTile(previous, faces, rewards);
    _robber->Hide(DelayAfterAllCollect + 0.3f);
    co_await Pause(DelayAfterAllCollect);

    PlayHarvestExit();
    _skip->StopSkipping();
    _scene->FocusFaction(own);
    Fire(RewardsFinsihed{});
    co_await NextFrame();
}

Task<> SettlementViewRewardsController::VisitTile(FactionColor faction, const Faces& faces,
                                                  HarvestTables& rewards) {
    constexpr float kShortly = 0.25f;
    std::vector<Due> robbed;
    glm::vec3 middle(0);
    float tiles = 0;
    for (const HexFaceIndex& face : faces) {
        if (_model->Tile(face)->faction() != faction) continue;
        if (HexTile* tile = _scene->GetTile(face)) {
            middle += tile->RestingPlace(), ++tiles;
            robbed.push_back({rewards.tiles.at(face), *tile});
        }
        for (const HexVertIndex& corner : Corners(face)) {
            BoardBuilding* building = _scene->GetBuilding(corner);
            if (!building || !rewards.buildings.contains(corner)) continue;
            auto& left = rewards.buildings.at(corner);
            // The last entry is copied into the list before it is removed. With entries a and b,
            // the first tile at this corner yields b and the next one a; the last remaining entry
            // is never removed, so back() always finds something.
            robbed.push_back({left.back(), *building});
            if (left.size() > 1) left.pop_back();
        }
    }
    if (!tiles) co_return;  // nothing to be had there
    // The middle is the average of the faction's tiles: two at x 2 and x 4 give 3.
    middle /= tiles;
    middle.y = 0;
    _scene->FocusFaction(faction);
    Eye().FocusOnPosition(faction, middle, RobberCameraOffset, kCameraSeconds);
    co_await Seconds(kShortly);
    _robber->JumpToPosition(_scene->ToWorld(middle));
    co_await Seconds(kShortly);

    std::vector<BuildingRewardsProto> taken;
    for (const Due& due : robbed) taken.push_back(due.reward);
    SettlementViewRewardsCollectUi& panel = AddPanel();
    panel.SetRobber(faction, taken);
    // Skipping is off while the panel waits and on again for the tokens. The answer itself is not
    // used, as both buttons lead to the same step.
    _skip->StopSkipping();
    co_await panel.Ask(true);
    _skip->AllowSkipping();
    co_await PlayRewardsOverTime(std::move(robbed), 0);
    co_await Seconds(CollectAllEffectsDelay);
}

// --- A building that the player empties

void SettlementViewRewardsController::StartSpecialBuildingQuick(BoardBuilding& building) {
    // Every start has to be matched by RewardsFinsihed, from CancelSpecialBuilding or from the end
    // of the reward routine.
    Fire(RewardsStarted{});
    _special = building;
    _scene->Light().SetFocus(building.Host());
}
void SettlementViewRewardsController::StartSpecialBuilding(BoardBuilding& building) {
    StartSpecialBuildingQuick(building);
    Eye().FocusOnPosition(building.Faction(), building.RestingPlace(), SpecialBuildingCameraOffset,
                          kCameraSeconds);
}
void SettlementViewRewardsController::CancelSpecialBuilding() {
    Fire(RewardsFinsihed{});
    Host().Destroy();
}

Task<> SettlementViewRewardsController::OpenTimedBuildingRewards(BuildingRewardsProto reward,
                                                                 RewardsProto all) {
    // The two kinds of building differ only in the panel method that is passed on; the rest is one
    // routine.
    return SpecialBuildingRewardsRoutine(&SettlementViewRewardsCollectUi::SetTimedBuilding, std::move(reward),
                                         std::move(all));
}
Task<> SettlementViewRewardsController::OpenMeterBuildingRewards(BuildingRewardsProto reward,
                                                                 RewardsProto all) {
    return SpecialBuildingRewardsRoutine(&SettlementViewRewardsCollectUi::SetMeterBuilding, std::move(reward),
                                         std::move(all));
}

Task<> SettlementViewRewardsController::SpecialBuildingRewardsRoutine(TellOfBuilding tell,
                                                                      BuildingRewardsProto reward,
                                                                      RewardsProto all) {
    // Needs StartSpecialBuilding or its quick form first, because _special is dereferenced below.
    Fire(OpenScreenSignal{kSpecialHarvest});
    SettlementViewRewardsCollectUi& panel = AddPanel();
    (panel.*tell)(*_model->Plot(_special->index), *PlanOf(_special->index), reward, all);
    co_await panel.Ask(false);
    Play({std::move(reward), _special});
    co_await Pause(DelayAfterSpecialBuildingCollect);
    // The signal goes out before the host is destroyed, and it also sends the special harvest
    // screen back.
    Fire(RewardsFinsihed{});
    Host().Destroy();
}

}  // namespace Orvex
