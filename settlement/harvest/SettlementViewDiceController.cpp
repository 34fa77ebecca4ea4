/*
 * Runs one harvest throw, from the dice button's signal to the return to the town. OnOpen starts
 * Play, which lays the tray on the board or finds ground for it in AR, waits for the dice, sends
 * their total to the server and shows what came back. Play, OnUpdate, the back key and the buttons
 * can end it, and they meet in Finish, which acts once. Play and ShowDice run side by side and
 * look at _finished after waiting, since the throw may have been ended meanwhile.
 */
#include "settlement/harvest/SettlementViewDiceController.h"

#include "engine/core/Euler.h"
#include "engine/core/Flow.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerProfileManager.h"
#include "settlement/SettlementActions.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/DicePodium.h"
#include "settlement/harvest/PlacePicture.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/harvest/SettlementViewDiceCollectGoldUi.h"
#include "settlement/harvest/SettlementViewRewardsController.h"
#include "settlement/scene/SettlementScene.h"
#include "world/effects/Effects.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

using Inventory::BuildingRewardsProto;
using Inventory::RewardsProto;

constexpr float kIntro = 0.8f;
constexpr BoardCamera::View kAbove{.pitch = 60, .low = {0.04f, 0.22f}, .high = {0.96f, 0.8f}};
static const ShownBy<SettlementViewDiceController> kRow{
    kDiceHarvest, {.behind = Behind::World, .music = MusicStates::Dice, .isBusy = true}};

void SettlementDiceButton::OnCreate() {
    On<SettlementDiceButtonSignal>([this] { Fire(OpenScreenSignal{kDiceHarvest}); });
}

// --- The way of one throw

void SettlementViewDiceController::OnCreate() {
    OnTap(_exitButton, &SettlementViewDiceController::Skip);
    OnTap(_errors->CloseButton, [this] { Finish(false); });
    _throwArea->DragBegan.Add(*this, [this](const Touch&) { CancelTutorial(); });
    On<InvokeTutorial>([this] { _isTutorial = true; });
    On<RewardsStarted>([this] { ExitGameAnim(); });
    _score->Hide();
    _goldPanel->Hide();
    _lookAround->Hide();
    // AR needs both the manager, which is optional, and its consent. So _ar is there whenever this
    // is false, and later code uses it without asking.
    _isOnBoard = !_ar || !_ar->ShouldUseArDiceToss();
}

void SettlementViewDiceController::OnOpen() {
    // Opening the screen again neither starts a second throw beside a running one nor repeats one
    // that has been scored.
    if (!_play.Running() && !_isScored) _play = Play();
}

Task<> SettlementViewDiceController::Play() {
    if (!_scene->IsOpen()) {
        GoBack();
        co_return;
    }
    // Remembered from the start: IsInReach holds a player to the range only if the throw began
    // inside it.
    _wasInRange = InRange();
    Fire(DiceTossStarted{});
    if (_isOnBoard)
        LayTray();
    else
        co_await FindGround();
    // Not awaited, so the wait for the dice begins at once and a quick throw is not held up by the
    // intro or the demonstration.
    ShowDice();
    co_await Until([this] { return _finished || _tray->IsSettled(); });
    co_await Seconds(0.8f);
    if (_finished) co_return;

    DiceTray::Roll roll = _tray->Read();
    roll.HitGold |= !_isOnBoard;  // there is no coin to miss
    // From here on OnUpdate no longer ends the throw for leaving the range; a closed settlement
    // still ends it.
    _isScored = true;
    TellScore(roll);
    if (!IsInReach()) {
        Finish(false);
        co_return;
    }
    _errors->DisplayBuffer();
    const auto harvest = std::make_shared<Harvest>();  // the answer may come when this screen is gone
    TakeRewards take = [harvest](const RewardsProto& rewards, const HarvestTables& tables) {
        *harvest = {rewards, tables, true};
    };
    Task<bool> paying = _actions->Harvest(roll.Total(), roll.HitGold, std::move(take));
    // Stops waiting early when the answer counts as lost. The request itself goes on, and the
    // error stays up until it ends or the player closes it.
    co_await Until([&] { return !paying.Running() || _actions->IsLost(); });
    _errors->HideBuffer();
    if (paying.Running()) {  // until the holdings tell what came of it
        _errors->ErrorTitleText->SetTextKey("One moment ...");
        _errors->ErrorDescriptionText->SetTextKey("Server delay, try again shortly.");
        _errors->DisplayError();
    }
    // The coin may still be on its way to the bag, and the rewards must not start before it is
    // there.
    co_await Until([&] { return !paying.Running() && !_gold.Running(); });
    _errors->HideError();
    const bool isPaid = paying.Done() && paying.Take();
    // A paid harvest whose tables did not come has nothing to show, but still counts as collected.
    if (isPaid && harvest->isThere) co_await ShowRewards(harvest, roll);
    Finish(isPaid);
}

void SettlementViewDiceController::ExitGameAnim() {
    // RewardsStarted may be heard while there is no tray yet, for instance while AR still looks
    // for ground.
    if (!_tray) return;
    if (_isOnBoard)
        _tray->Leave();
    else
        _ar->Stop();
    _score->Hide();
    ReturnToTown();
}

void SettlementViewDiceController::ReturnToTown() {
    // Called when the rewards start and again from Finish; the flag keeps the sound to one time.
    if (!std::exchange(_isBack, true)) _sound->PlaySfx("hd_board_to_settlement_transition");
}

Task<> SettlementViewDiceController::FindGround() {
    _hint->Hide();
    _throwArea->Hide();  // the finger that looks around may be there
    _lookAround->Show();
    _tray = co_await _ar->Begin();
    _lookAround->Hide();
    _throwArea->Show();
    _hint->Show();
}

void SettlementViewDiceController::LayTray() {
    constexpr float kHeight = 60;
    // OnDestroy gives this back if the settlement is still open.
    _scene->CanFocus = false;
    _scene->Light().Clear();
    Node& node = _scene->Board().AddChild("DiceTray");
    node.SetLocalPosition({0, kHeight, 0});
    node.SetLocalRotation(FromEuler({0, _scene->Yaw(), 0}));
    _tray = node.Add<DiceTray>();
    if (_profile->HasExceededDailyGoldEarning()) _tray->TakeCoin();
    if (_model->Kind().isShared) {
        node.Create<DicePodium>().Host().SetLocalPosition({0, 0, 18});
        const MapEntity place = _objects ? _objects->GetMapEntity(_model->PoiId()) : nullptr;
        node.Create<PlacePicture>().LoadImage(place ? place->static_object().image_url() : "");
    }
    // The task is kept so that Play can wait for the coin's flight.
    _tray->GoldHit.Add(*this, [this] { _gold = CollectGold(); });
    _scene->View().Frame(_tray->Extent(), kAbove, kIntro);
    _tray->Enter();
}

Task<> SettlementViewDiceController::ShowDice() {
    co_await Seconds(0.5f);
    if (_finished) co_return;
    _tray->ShowDice();
    co_await Seconds(kIntro);
    // Whoever has already thrown needs no demonstration.
    if (_finished || _tray->IsThrown()) co_return;
    if (_isOnBoard) _tray->FollowWith(_scene->View().Lens());
    _demo = ShowHand();
}

// Across both dice, and away with them.
Task<> SettlementViewDiceController::ShowHand() {
    auto& hand = Host().Create<TutorialHandController>();
    _hand = hand;
    co_await Seconds(1);
    // Has no end of its own: CancelTutorial stops it on the first drag, with the score or in
    // Finish.
    for (;;) {
        hand.SetPosition(_tray->Die(0).Host());
        co_await Seconds(0.5f);
        co_await hand.FadeIn();
        co_await Seconds(0.4f);
        co_await hand.TapDown();
        co_await hand.Move(_tray->Die(1).Host());
        co_await Seconds(0.35f);
        co_await hand.Move(hand.Position() + glm::vec2(0, 0.3f) * Ui::In(Scope()).ScreenSize());
        co_await Seconds(0.75f);
        co_await hand.TapUp();
        co_await hand.FadeOut();
        co_await Seconds(0.5f + 3);
    }
}
// May be called several times in one throw, and also before there is a hand.
void SettlementViewDiceController::CancelTutorial() {
    _demo.Stop();
    if (_hand) _hand->Host().Destroy();
}

void SettlementViewDiceController::TellScore(const DiceTray::Roll& roll) {
    CancelTutorial();
    _exitButton->Hide();
    _score->SetValue(roll.Total());
    _score->Show();
    _score->Host().SetLocalScale(glm::vec3(0.8f));
    Scale(_score->Host(), glm::vec3(1), 0.35f).SetEase(Ease::OutBack);
    // Told once per player. A 7 with gold adds FIRST_HARVEST_DICE_EARNINGS_7ROLL_1GOLD as a second
    // step, which keeps the result.
    if (!_inventoryManager->IsTutorialStepCompleted("FIRST_HARVEST_DICE")) {
        _inventoryApi->AddPlayerCompletedTutorialStep("FIRST_HARVEST_DICE");
        _inventoryApi->AddPlayerCompletedTutorialStep(
            Format("FIRST_HARVEST_DICE_EARNINGS_{0}ROLL_{1}GOLD", roll.Total(), int(roll.HitGold)));
    }
    Fire(DiceTossLanded{roll.Total(), roll.HitGold});
}

Task<> SettlementViewDiceController::CollectGold() {
    _goldPanel->Show();
    Fire(InventoryButtonPeepSignal{4, 15});
    co_await _tray->Coin().Collect(_effects->PointOf(_effects->bag, 60));
    _goldPanel->Hide();
    Fire(InventoryButtonPeepSignal{0.5f, 15});  // until the bag has answered
}

void SettlementViewDiceController::OnUpdate() {
    if (_tray && _tray->IsThrown()) _hint->Show(_tray->IsWaiting());
    // Before the score both a closed settlement and lost reach end the throw; after it only the
    // closed settlement does. Finish sets _finished, so the abort is fired once.
    if (_finished || (_scene->IsOpen() && (_isScored || IsInReach()))) return;
    Finish(false);
    Fire(DiceTossAborted{});
}

bool SettlementViewDiceController::InRange() const {
    const IPoiEnterable* place = _objects ? _objects->FindEnterable(_model->PoiId()) : nullptr;
    return place && place->InRange();
}
bool SettlementViewDiceController::IsInReach() const {
    // Two cases are free of the range: a throw that began outside it, and a player without the map
    // view. Before Play has set _wasInRange this is true as well.
    return !_wasInRange || InRange() ||
           !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW);
}

void SettlementViewDiceController::Skip() {
    // While the error can be closed, the back key does the same as its button.
    if (_errors->CloseButton->CanBeUsed()) return Finish(false);
    // Once the dice are thrown there is no skipping, as the result is to be paid.
    if (_exitButton->Host().Active() && !(_tray && _tray->IsThrown())) Finish(false);
}

void SettlementViewDiceController::Finish(bool isCollected) {
    // Set before anything else, so that whatever the steps below set off cannot finish a second
    // time.
    if (std::exchange(_finished, true)) return;
    CancelTutorial();
    RemoveTray();
    ReturnToTown();
    GoBack();
    Fire(DiceTossFinished{isCollected});
}

void SettlementViewDiceController::RemoveTray() {
    // Runs in Finish and again in OnDestroy, which also covers a screen that is closed without
    // Finish.
    if (!_isOnBoard) _ar->Stop();
    if (_tray) _tray->Host().Destroy();
}

void SettlementViewDiceController::OnDestroy() {
    RemoveTray();
    if (_scene->IsOpen()) _scene->CanFocus = true;
}

// --- What it brought

Task<> SettlementViewDiceController::ShowRewards(std::shared_ptr<Harvest> harvest, DiceTray::Roll roll) {
    // Cards that were drawn, and whatever no tile and no building shows.
    const RewardsProto rest = Rest(harvest->rewards, harvest->tables);
    if (const int gold = rest.currencies().gold(); roll.HitGold && gold > 0) {
        // Listening starts before the panel exists, so the signal cannot be missed.
        const Flow taken = Heard<GoldCollected>(*this);
        Host().Create<SettlementViewDiceCollectGoldUi>().Show(gold);
        co_await Until([&taken] { return !taken.Running(); });
    }
    SettlementViewRewardsController::Lesson lesson;
    // Outside the tutorial the lesson stays empty; in it the two dice are passed one by one, not
    // as their sum.
    if (_isTutorial) lesson = {roll.First, roll.Second};
    const Ref<SettlementViewRewardsController> rewards = SettlementViewRewardsController::Create(Scope());
    const Task<> shown = rewards->PlayHarvestRewards(roll.Total(), harvest->tables, lesson);
    co_await Until([&shown] { return !shown.Running(); });  // also when the settlement closes meanwhile
    // Comes last, after the tiles and buildings have had their turn.
    Fire(RewardsCollectedSignal{rest});
}

}  // namespace Orvex
