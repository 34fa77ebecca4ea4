/*
 * Works out what the player can do about the settlement's event and shows it as a caption, a timer
 * and a button. Open starts Look, in which Find chooses a state and Enter puts it on screen. When
 * the timer runs out, Enter goes on to the next state in kStates without another Find. The button
 * is visible only if the last Show wanted it and the state isn't None.
 */
#include "settlement/screen/FabledHarvestSuggestionButton.h"

#include "app/screens/TapLimiter.h"
#include "engine/core/Log.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"
#include "settlement/map/SettlementPOI.h"

namespace Orvex {

using namespace FabledHarvest;
using enum FabledHarvestSuggestionButton::State;

// When a state ends, the next one begins by itself.
static constexpr struct {
    // Enter uses the State value as the index, so the rows must keep the order of that enum.
    const char *caption, *prefix;
    bool rejoins, hasBuffer;
    // ComingEvent leads to PlayFH and that to None, which hides the button. SeeResult and
    // ClaimRewards name themselves and so stay.
    FabledHarvestSuggestionButton::State next;
} kStates[] = {{"", "", false, false, None},
               {"Coming Event", "Starts in", false, false, PlayFH},
               {"Fabled Harvest", "Ends in", false, true, None},
               {"Your Game Starts", "", true, true, RejoinGameInProgress},
               {"Game Started", "", true, false, SeeResult},
               {"See the result", "", false, false, SeeResult},
               {"Collect Rewards!", "", false, false, ClaimRewards}};

void FabledHarvestSuggestionButton::OnCreate() {
    _button->Clicked.Add(*this, [this] {
        if (_taps->TakeTap()) Fire(FabledHarvestSuggestedAction{_settlement->id()});  // that leaves the town
    });
    _timer->OnTimerFinishedCountingDown.Add(*this, [this] { Enter(kStates[size_t(_state)].next); });
    Refresh();
}

void FabledHarvestSuggestionButton::Open(MapEntity settlement) {
    _settlement = std::move(settlement);
    // Needs a settlement, both feature switches and no look still under way.
    if (_settlement &&
        _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS) &&
        _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST) && !_look.Running())
        _look = Look();
}
void FabledHarvestSuggestionButton::Show(bool isWanted) {
    _isWanted = isWanted;
    Refresh();
}
void FabledHarvestSuggestionButton::Refresh() { _button->Show(_isWanted && _state != None); }

Task<> FabledHarvestSuggestionButton::Look() {
    const State state = co_await Find();
    Enter(state);
}

// Goes from what is known here to what must be asked for: the server is needed only for a running
// event with a joined game whose rewards aren't redeemed yet.
Task<FabledHarvestSuggestionButton::State> FabledHarvestSuggestionButton::Find() {
    using Joined = Inventory::JoinedFabledHarvestGameProto;
    if (!_settlement->static_object().has_fabled_harvest()) co_return None;
    const auto event = _settlement->static_object().fabled_harvest();
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const int64_t now = Utils::Epoch::CurrentLong();
    if (!HasEventStarted(event, now)) co_return ComingEvent;
    if (HasEventFinished(event, settings, now)) co_return None;
    const Joined* game = nullptr;
    // The first joined game with this event's id counts.
    for (const Joined& joined : _inventory->Held().All<Joined>())
        if (!game && joined.game_id() == event.id()) game = &joined;
    if (!game) co_return PlayFH;
    // After redeeming, the event can be played again until the game is fully completed.
    if (HasRedeemed(*game)) co_return FullyCompleted(*game) ? None : PlayFH;
    const auto ask = [&] { return _harvest->GetOrUpdateFabledHarvest(event.id(), {}, false, false); };
    const auto reply = co_await UntilAnswered(*this, ask);
    if (!reply.Success()) co_return None;
    // Reads the clock anew, since now dates from before the wait for the answer.
    if (ReadyToRedeemRewards(*reply, settings, Utils::Epoch::CurrentLong()))
        co_return HasWonRewards(reply->room(), settings, reply->difficulty()) ? ClaimRewards : SeeResult;
    _roomStarts = reply->room().start_time_s();
    // If the room starts at 1000 and a game takes 600 seconds, it ends at 1600. Without a known
    // length the end equals the start.
    _roomEnds = _roomStarts + GameSeconds(settings, reply->difficulty()).value_or(0);
    // A room that starts exactly now still counts as a lobby.
    co_return _roomStarts < Utils::Epoch::CurrentLong() ? RejoinGameInProgress : RejoinLobby;
}

void FabledHarvestSuggestionButton::Enter(State state) {
    const auto& look = kStates[size_t(state)];
    const auto& event = _settlement->static_object().fabled_harvest();
    // Stays 0 for None, SeeResult and ClaimRewards, which have no end: their timer is hidden and
    // gets no expiration.
    const int64_t ends = state == ComingEvent   ? event.start_time_s()
                         : state == PlayFH      ? EventEndTime(event, _gameMaster->FabledHarvestProperties())
                         : state == RejoinLobby ? _roomStarts
                         : state == RejoinGameInProgress ? _roomEnds
                                                         : 0;
    _state = state;
    _caption->SetTextKey(look.caption);
    _rejoin->Show(look.rejoins);
    _timer->Show(ends > Utils::Epoch::CurrentLong());
    _timer->SetPrefix(look.prefix);
    if (ends) _timer->SetTimerExpiration(ends, look.hasBuffer);
    Refresh();
}

}  // namespace Orvex
