/*
 * Runs the newcomers' home screen: it gets their settlement placed and drawn and leads them
 * through the first lessons. Two repeating timers drive it, one asking for fresh inventory and one
 * looking for the next lesson, while OnUpdate ends the wait that follows a tap. Inventory updates
 * either close the screen, once MAP_VIEW is available, or bring the settlement up to date. The
 * lessons share one hand: PointAt puts up a new one only while _hand is empty, so it has to be
 * reset before it can point elsewhere.
 */
#include "settlement/workshop/WorkshopUi.h"

#include "app/screens/ScreenHistoryManager.h"
#include "app/startup/LoadingGraphic.h"
#include "economy/cards/CardTakers.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/StoredSettings.h"
#include "guide/Tutorial.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "settlement/SettlementSignals.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "world/WorldSignals.h"
#include "world/hud/BottomLockupController.h"
#include "world/objects/OwnPlaces.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

using namespace MainTutorialSteps;
using Inventory::QuestStatusProto;

static const ShownBy<WorkshopUi> kRow{kWorkshop, {.behind = Behind::World, .hud = HudState::Workshop}};
static constexpr const char* kFirstGame = "FIRST_MINIGAME_PLAYED";

void WorkshopUi::OnJoin() {
    Screen::OnJoin();
    Host().GetOrAdd<Canvas>().SetOrder(-11);  // behind the buttons around the map
}

void WorkshopUi::OnCreate() {
    OnTap(_soloSettlementButton, &WorkshopUi::OnSoloSettlementClicked);
    OnTap(_errorCloseButton, [this] {
        _error->Hide();
        // The tap that led to the error took the hand away, but _isHandAtSettlement is only
        // cleared when the settlement opens, so the hand can return here.
        if (_isHandAtSettlement) TutorialHandClickSettlement();
    });
    _spinner->Hide();
    _error->Hide();
    On<InventoryApiUpdatedSignal>([this] { OnInventoryUpdated(); });
    On<AnimateTutorialIntro>([this] { _soloSettlement->Hide(); });
    On<AnimateTutorialSlideIn>([this] {
        _soloSettlement->Show();
        _soloSettlement->Transform().SetAnchoredPosition({1200, 0});
        Scope().Get<SoundManager>().PlaySfx("hd_tile_start_move");
        MoveAnchored(*_soloSettlement, {}, 0.5f).SetEase(Ease::OutCubic);
        TutorialHandClickSettlement();
    });
    On<RespawnSoloSettlement>([this] {
        // An empty record differs from the settlement's, so the picture is built again even if
        // nothing changed, and it drops into place as on the first time.
        _shown.clear();
        ShowSoloSettlement();
    });
    On<SettlementClosed>([this] { Fire(FreezePlayerMovement{true}); });  // the player is back here
    DelayedCall(*this, 7, [this] {
        if (Host().Active()) _inventory->RequestInventoryAndPoiCollection();
    }).SetLoops(-1);
    // Lessons become due through changes elsewhere, so they are polled, four times a second.
    DelayedCall(*this, 0.25f, [this] { CheckTutorials(); }).SetLoops(-1);
}

void WorkshopUi::OnOpen() {
    _hand.reset();
    _afterMinigame.Stop();
    // The rest must not run when the screen is about to close, or the player would be frozen again
    // on the way out.
    if (LeaveIfMapIsOpen()) return;
    if (CanStart(SOLO_SETTLEMENT_INTRO)) _soloSettlement->Hide();  // until the guide speaks of it
    Fire(FreezePlayerMovement{true});
    SpawnSoloSettlement();
}
// One lesson follows the other.
void WorkshopUi::OnReturn() {
    OnOpen();
    // Saves the next lesson the wait for the poll, which can take a quarter of a second.
    DelayedCall(*this, 0.01f, [this] { CheckTutorials(); });
}
void WorkshopUi::OnDestroy() { Fire(FreezePlayerMovement{false}); }

// --- The settlement

Task<> WorkshopUi::SpawnSoloSettlement() {
    // Opening, taps and inventory updates may all come here while a placement is still awaited.
    // The flag turns them away, so the settlement is not placed twice; the call that got through
    // shows it for all.
    if (std::exchange(_isPlacing, true)) co_return;
    if (!_inventoryManager->HasSoloSettlement()) co_await _places->PlaceSoloSettlement();
    _isPlacing = false;
    ShowSoloSettlement();
}

void WorkshopUi::ShowSoloSettlement() {
    if (!_inventoryManager->HasSoloSettlement()) return;
    const FactionColor own = _playerApi->PlayerFaction();
    // A copy, because entries are erased from it below and the inventory has to keep them.
    Rpc::SettlementProto settlement = _inventoryManager->SoloSettlement().settlement();
    const auto keepOwn = [own](auto& entries) {  // as on its board
        const auto isOthers = [own](const auto& entry) {
            // Entries without a faction stay. With own = 2, entries of factions 0, 2 and 3 are
            // reduced to those of 0 and 2.
            return entry.value().faction() && entry.value().faction() != own;
        };
        entries.erase(std::remove_if(entries.begin(), entries.end(), isOthers), entries.end());
    };
    keepOwn(*settlement.mutable_tiles());
    keepOwn(*settlement.mutable_plots());
    std::string record = settlement.SerializeAsString();
    // Inventory updates arrive every few seconds, mostly for other reasons; comparing the
    // serialized records spares the picture a rebuild. The comparison comes after the filtering,
    // so changes to other factions' entries do not count.
    if (record == _shown) return;
    const bool isFirst = _shown.empty();
    _shown = std::move(record);
    _soloSettlement->ShowSettlement(settlement, own);
    if (isFirst) _soloSettlement->Drop();
}

void WorkshopUi::OnSoloSettlementClicked() {
    if (_inventoryManager->HasSoloSettlement()) {
        _hand.reset();
        _isHandAtSettlement = false;
        _places->OpenSoloSettlementFromAnywhere();
        return;
    }
    constexpr float kLongest = 6;
    SpawnSoloSettlement();
    _hand.reset();
    // OnUpdate ends the wait. After a tap at game time 100 the settlement opens as soon as it is
    // there, or the error shows at 106. If a placement is already under way, the call above does
    // nothing and this waits for that one.
    _waitsUntil = Loop().clock.GameTime() + kLongest;
    _spinner->Show();
}

void WorkshopUi::StopWaiting(bool isThere) {
    _spinner->Hide();
    // Zero means that nobody waits. It is cleared before the click is repeated, which now finds
    // the settlement and opens it, so the next update does not come here again.
    _waitsUntil = 0;
    if (isThere) return OnSoloSettlementClicked();
    _error->Show();
}

void WorkshopUi::OnUpdate() {
    const bool isThere = _inventoryManager->HasSoloSettlement();
    if (_waitsUntil > 0 && (isThere || Loop().clock.GameTime() >= _waitsUntil)) StopWaiting(isThere);
    _soloSettlement->SetHarvestable(
        isThere &&
        _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::PERSONAL_SETTLEMENT_HARVEST_DICE) &&
        _timer->IsHarvestable(PoiType::Settlement, kSoloSettlement));
}

void WorkshopUi::OnInventoryUpdated() {
    // Only the screen in front may close itself; under another one it just keeps the settlement
    // current, and OnOpen looks at the map again on return.
    if (IsCurrent() && LeaveIfMapIsOpen()) return;
    SpawnSoloSettlement();
}

// --- The way to the map

bool WorkshopUi::CheckGpsTutorial() {
    if (!CanStart(GPS_UNLOCK) || !CanOpen(*this, kGpsUnlock)) return false;
    _chain->DisableTutorialStep(GPS_UNLOCK);
    Open(kGpsUnlock);
    return true;
}

bool WorkshopUi::LeaveIfMapIsOpen() {
    // The position lesson goes first. While it opens, this returns false and the workshop stays
    // beneath it; coming back runs OnOpen, which asks again.
    if (CheckGpsTutorial() || !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW))
        return false;
    DelayedCall(*this, 0.01f, [this] { Close(); });  // once everybody knows that it is open
    return true;
}

// --- First steps

bool WorkshopUi::IsCurrent() const { return _history->CurrentScreenId() == Id(); }
bool WorkshopUi::CanStart(const char* step) const { return _chain->CanTutorialStepStart(step); }

// Null if the player has no such quest. The pointer leads into the held inventory, so use it at
// once and do not keep it across a co_await, after which an update may have replaced the quest.
const QuestStatusProto* WorkshopUi::FindQuest(std::string_view id) const {
    for (const QuestStatusProto& quest : _inventory->Held().All<QuestStatusProto>())
        if (quest.id() == id) return &quest;
    return nullptr;
}
// As the quests at the side of the map remember it.
bool WorkshopUi::IsNew(const QuestStatusProto& quest) const {
    constexpr int kNew = 1, kUninitialized = 4;
    // A quest with no stored state reads as 4 and so does not count as new.
    return _stored->GetInt("Orvex_QuestBubbleState_" + quest.uid(), kUninitialized) == kNew;
}

void WorkshopUi::PointAt(Node* target, float delay) {
    // A missing target is ignored, and a hand that is already up stays where it is.
    if (target && !_hand) _hand = _modules->Hand(*target, delay);
}
void WorkshopUi::TutorialHandClickSettlement() {
    _isHandAtSettlement = true;
    PointAt(&_soloSettlementButton->Host());
}

void WorkshopUi::CheckTutorials() {
    // At most one lesson is handled in a call, the earliest in this chain that can start. Nothing
    // begins while another screen is in front or a tutorial or the dice game is running.
    if (!IsCurrent() || _minigame.Running() || !_chain->HasMainQuest() || Tutorial::IsRunning()) return;
    if (CanStart(SOLO_SETTLEMENT_INTRO)) {
        _chain->DisableTutorialStep(SOLO_SETTLEMENT_INTRO);
        // A guide that listens takes over from here, showing the settlement and its step included.
        // With no listener the settlement, hidden in OnOpen, has to be shown and the step
        // completed right here.
        if (IsHeard<SoloSettlementIntroDue>(*this)) return Fire(SoloSettlementIntroDue{});
        _soloSettlement->Show();
        _chain->CompleteTutorialStep(SOLO_SETTLEMENT_INTRO);
    } else if (CanStart(PLAY_DICE_MINIGAME) && !_inventoryManager->IsTutorialStepCompleted(kFirstGame)) {
        // After the first building, and until it has been played.
        if (_inventoryManager->IsTutorialStepCompleted(SOLO_SETTLEMENT_INTRO))
            _minigame.Begin([this] { return PlayDiceMinigame(); });
    } else if (CanStart(HARVEST_DICE)) {
        // The hint waits a second before it puts up its hand, and this check runs several times
        // meanwhile; without the Running test each would start another.
        if (!_hand && !_harvestHint.Running()) _harvestHint = AnimateHarvestDice();
    } else if (!_hand) {
        // The first quest found wins, even if it then turns out to be neither completed nor new;
        // in that case the hand stays away.
        const QuestStatusProto* quest = FindQuest(MainQuestIds.HARVEST_DICE);
        if (!quest) quest = FindQuest(MainQuestIds.GET_ROLLING);
        if (!quest && _inventoryManager->IsTutorialStepCompleted(CORE_FTUE))
            quest = FindQuest(MainQuestIds.EXPLORER_TRAINING);
        if (quest && (quest->completed() || IsNew(*quest))) PointAt(_lockup->GetQuestBubbleObj(quest->uid()));
    }
    CheckFirstGame();
}

// Offers the first held card that has a minigame. Once it is played the quests at the side stay
// hidden until PraiseFirstGame brings them back; without such a card they return at once.
Task<> WorkshopUi::PlayDiceMinigame() {
    Fire(ToggleSidebarVisuals{false});
    co_await _modules->Loot(Known::Loot.FirstDiceGame,
                            "Time for a game! Toss the dice onto the board and collect what they hit.",
                            "PLAY");
    for (const Inventory::CardItemProto& held : _inventory->Held().All<Inventory::CardItemProto>()) {
        const Card::CardProto* card = _cards->GetCardProtoById(held.id());
        if (!card || !card->minigame_type()) continue;
        // The signal's listeners may change the inventory that held refers to, so they get a copy.
        const Inventory::CardItemProto played = held;
        Fire(DevCardTappedSignal<CardUse::Play>{played});
        co_return;
    }
    Fire(ToggleSidebarVisuals{true});
    _chain->CompleteTutorialStep(PLAY_DICE_MINIGAME);  // without a game to play nobody waits for one
}

void WorkshopUi::CheckFirstGame() {
    // The game counts as played but its lesson is still open. Completing the lesson below ends
    // that state, so the praise comes once.
    if (_afterMinigame.Running() || !_inventoryManager->IsTutorialStepCompleted(kFirstGame) ||
        _inventoryManager->IsTutorialStepCompleted(PLAY_DICE_MINIGAME))
        return;
    constexpr float kPause = 4;
    // The hand takes 3 seconds to appear at the quest; until 4 have passed, a tap cannot open the
    // settlement instead.
    _soloSettlementButton->SetInteractable(false);
    DelayedCall(*this, kPause, [this] { _soloSettlementButton->SetInteractable(true); });
    _chain->CompleteTutorialStep(PLAY_DICE_MINIGAME);
    _afterMinigame.Begin([this] { return PraiseFirstGame(); });
}

Task<> WorkshopUi::PraiseFirstGame() {
    Fire(ToggleSidebarVisuals{true});
    // The completed quest that started last; of two with the same start time the first one found
    // stays.
    const QuestStatusProto* latest = nullptr;
    for (const QuestStatusProto& quest : _inventory->Held().All<QuestStatusProto>())
        if (quest.completed() && (!latest || quest.start_time() > latest->start_time())) latest = &quest;
    if (latest) PointAt(_lockup->GetQuestBubbleObj(latest->uid()), 3);
    co_await _modules->Dialogue("Your first quest is done! Take your reward.");
}

// To the quest about it while that is new, then to the settlement.
Task<> WorkshopUi::AnimateHarvestDice() {
    co_await Seconds(1);
    // Within that second another screen may have opened or another lesson may have put up the
    // hand.
    if (!IsCurrent() || _hand) co_return;
    const QuestStatusProto* quest = FindQuest(MainQuestIds.HARVEST_DICE);
    // If the quest is new but has no bubble yet, PointAt gets null and does nothing, and a later
    // check starts the hint again.
    PointAt(quest && !quest->completed() && IsNew(*quest) ? _lockup->GetQuestBubbleObj(quest->uid())
                                                          : &_soloSettlementButton->Host());
}

}  // namespace Orvex
