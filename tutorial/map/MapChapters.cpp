/*
 * Decides which first-time lesson is due on the map and plays it. OnCreate hands MapMoments a
 * condition and an action; the condition asks Next, and Play asks Next again before it branches to
 * a lesson. Progress is kept outside this class, in the tutorial steps and the inventory, so a
 * lesson that was cut short is found again from those. A missing name is the fallback when no step
 * is due. Signals and open screens tell the lessons when the player has finished.
 */
#include "tutorial/map/MapChapters.h"

#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarContainer.h"
#include "avatar/AvatarSignals.h"
#include "economy/rewards/RewardsSpawner.h"
#include "guide/TutorialState.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "settlement/scene/BoardModels.h"
#include "telemetry/OrvexTelemetry.h"
#include "tutorial/map/GameBoardIntro.h"
#include "tutorial/map/IntroTutorialNameSelectorUi.h"
#include "tutorial/stage/TutorialStage.h"
#include "world/hud/MapMoments.h"
#include "world/objects/placing/MapPlacement.h"

namespace Orvex {

using namespace MainTutorialSteps;
using Inventory::CardItemProto;
using State = TutorialState;

static constexpr ScreenId<> kPlaceSettlement{"PlaceSoloSettlement"};
static constexpr float kTop = BoardModels::kTileTop;

// The order of the list is the order of the lessons, and the first one that may start wins. If
// both SOLO_SETTLEMENT_PLACEMENT and GAMEBOARD_INTRO may start but there is no card, placement is
// passed over and GAMEBOARD_INTRO is returned.
const char* NextChapter(const std::function<bool(const char*)>& canStart, bool hasSettlementCard) {
    for (const char* step : {AVATAR_CREATE, SOLO_SETTLEMENT_PLACEMENT, SOLO_SETTLEMENT_RELO, GAMEBOARD_INTRO})
        if ((step != SOLO_SETTLEMENT_PLACEMENT || hasSettlementCard) && canStart(step)) return step;
    return nullptr;
}

void MapChapters::OnCreate() {
    // What has just been won flies into the backpack first. The map is explained by a sheet that would lie
    // under the counters.
    const auto isDue = [this, &rewards = Scope().Get<RewardsSpawner>()] {
        if (rewards.IsShowingRewards()) return false;
        const char* step = Next();
        // AVATAR_CREATE is due at once, GAMEBOARD_INTRO waits until the rewards have been seen,
        // and with no step at all the answer depends on the missing name.
        return step ? step != GAMEBOARD_INTRO || rewards.HaveAllBeenSeen() : IsNameless();
    };
    _moments->Add(*this, {.isDue = isDue, .play = [this] { return Give([this] { return Play(); }); }});
}

// A card that can still be fetched counts as held, because PlaceSettlement fetches it before it
// opens the placing screen.
const char* MapChapters::Next() const {
    return NextChapter([this](const char* step) { return _chain->CanTutorialStepStart(step); },
                       HoldsSettlementCard() || CanGetSettlementCard());
}

// The first one used to stand in the workshop: there is another one for its place out here.
bool MapChapters::CanGetSettlementCard() const {
    // A pack on this list has been handed out already, so it can't be asked for again even if the
    // card is gone.
    const auto& taken = _inventory->Held().Get<Inventory::PlayerStatsProto>().tutorial_loot_collected();
    return !std::ranges::count(taken, MainLootPacks.SOLO_SETTLEMENT_PLACEMENT_CARD);
}
bool MapChapters::HoldsSettlementCard() const {
    return std::ranges::any_of(_inventory->Held().All<CardItemProto>(), [](const CardItemProto& card) {
        return card.id() == Known::Cards.SoloSettlement;
    });
}

// The game was left between the look and the name.
bool MapChapters::IsNameless() const {
    return _inventoryManager->IsTutorialStepCompleted(AVATAR_CREATE) &&
           !_inventoryManager->IsTutorialStepCompleted(CORE_FTUE_NAME_CHOSEN) && !_playerApi->HasNickname();
}

Task<> MapChapters::Play() {
    // Asked afresh, as the state may have moved on since isDue was checked. The comparisons below
    // are between pointers, not texts; they hold because NextChapter returns the very constants it
    // was given.
    const char* step = Next();
    if (!step) co_return co_await AskName();
    _chain->DisableTutorialStep(step);
    _chain->StartTutorialStep(step);
    if (step == AVATAR_CREATE)
        co_await MeetPlayer();
    else if (step == SOLO_SETTLEMENT_PLACEMENT)
        co_await PlaceSettlement();
    else if (step == SOLO_SETTLEMENT_RELO)
        co_await ExplainMoves();
    else
        co_await ExplainMap();
}

// --- Who are you?

Task<> MapChapters::MeetPlayer() {
    constexpr float kLookAround = 15;
    static constexpr Stop kWay[] = {{kCharacterCreation, "", "saveButton", false, kLookAround},
                                    {kCharacterCreation, "", "confirmPanel/saveButton"},
                                    {kNameSelector, "", "saveButton", false, kLookAround}};
    const Tutorial tutorial(*this);
    // Both listeners are set up before the screen opens, so a signal that comes while something
    // else is awaited isn't missed.
    Flow saved = Heard<CharacterCreationSaved>(*this), named = Heard<NicknameSavedSignal>(*this);
    {
        // The stage lives in its own block: it is gone once the creation screen has been asked
        // for, and a second stage is built after that screen has closed.
        TutorialStage stage(*this, {{0, 17, -44}, {0, 6, 0}, 0.8f});
        Tutorial::At(State::IntroV3AvatarLoaded);
        stage.DropTile({}, 0);
        co_await Seconds(0.5);
        stage.Wendra({0, kTop, 0}).CharacterAnimator().Play("Waving");
        co_await stage.Say("Who is it that they'll all talk about? Let me see you!");
        Fire(kCharacterCreation.With(Choosing::FirstTime));
    }
    Tutorial::At(State::IntroV2AvatarCreate);
    {
        const Flow way = Lead(kWay);
        co_await saved;
        // Completed before the name is awaited. If the game ends between the two, the look is done
        // and the name is still open, which is the state IsNameless looks for.
        _chain->CompleteTutorialStep(AVATAR_CREATE);
        co_await named;
        _chain->CompleteTutorialStep(CORE_FTUE_NAME_CHOSEN);
        // The name is reported while the creation screen may still be open, and the next stage has
        // to wait for it to go.
        co_await Until([this] { return !_screens->IsOpen(kCharacterCreation); });
    }
    TutorialStage stage(*this, {{0, 18, -46}, {0, 7, 0}, 0});
    stage.DropTile({}, 0);
    stage.Player({-4, kTop, -2}).CharacterAnimator().Play("Cheer");
    stage.Wendra({4, kTop, 0}).CharacterAnimator().Play("Clapping");
    co_await stage.Say("Pleased to meet you, <tag>(username)<off>!");
}

Task<> MapChapters::AskName() {
    const Tutorial tutorial(*this);
    co_await Ask<IntroTutorialNameSelectorUi>(*this);
    // Reached after the dialog has returned, so leaving the game while it is open keeps the name
    // due for the next visit.
    _chain->CompleteTutorialStep(CORE_FTUE_NAME_CHOSEN);
    co_await _modules->Dialogue("Pleased to meet you, <tag>(username)<off>!");
}

// --- Where is your town?

Task<> MapChapters::PlaceSettlement() {
    // Repeats until the card is held or the pack is listed as collected. If the first grant brings
    // the card, the loop ends without a pause; if not, it rests five seconds before it looks
    // again, so that a failing server isn't asked without a break.
    while (!HoldsSettlementCard() && CanGetSettlementCard()) {
        co_await _deals->Follow(
            _inventoryApi->GrantTutorialLoot(MainLootPacks.SOLO_SETTLEMENT_PLACEMENT_CARD));
        if (!HoldsSettlementCard()) co_await RealSeconds(5);
    }
    // The pack can be listed as collected while the card isn't held, and then there is nothing to
    // place.
    if (!HoldsSettlementCard()) co_return;
    Tutorial::At(State::IntroV2SoloSettlementPlacement);
    {
        // Lasts for this dialogue; it ends before the placing screen opens, and another one covers
        // the closing words.
        const Tutorial tutorial(*this);
        co_await _modules->Dialogue("Your town wants a place out here. Where do you often walk by?");
    }
    Fire(OpenScreenSignal{kPlaceSettlement});
    {
        static constexpr Stop kWay[] = {{kPlaceSettlement, "", "confirmButton"}};
        const Flow hand = Lead(kWay);
        co_await Heard<PlacementComplete>(*this);
    }
    co_await Until([this] { return !_screens->IsOpen(kPlaceSettlement); });
    const Tutorial tutorial(*this);
    co_await _modules->Dialogue("A fine spot. I'd live there.");
}

// --- What is all that?

Task<> MapChapters::ExplainMap() {
    Tutorial::At(State::IntroV3GameBoardIntro);
    // Completed before the sheet is shown, so leaving halfway through doesn't keep the step open.
    _chain->CompleteTutorialStep(GAMEBOARD_INTRO);
    const Tutorial tutorial(*this);
    co_await Ask<GameBoardIntro>(*this);
    // From here on players know their way.
    if (auto* telemetry = Scope().Find<OrvexTelemetry>())
        telemetry->RecordLevel<Ledgerline::Proto::InitialOnboardCompleteTelemetryProto>();
}

// The relocation screen completes the step itself. Waiting here keeps Play running until that
// screen has closed.
Task<> MapChapters::ExplainMoves() {
    Fire(OpenScreenSignal{kRelocationTutorial});
    co_await Until([this] { return !_screens->IsOpen(kRelocationTutorial); });
}

}  // namespace Orvex
