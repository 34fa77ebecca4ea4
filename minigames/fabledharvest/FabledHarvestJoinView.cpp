#include "minigames/fabledharvest/FabledHarvestJoinView.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/UITimer.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"

namespace Orvex {

using namespace FabledHarvest;

static const ShownBy<FabledHarvestJoinView> kRow{kFabledHarvestJoin,
                                                 {.behind = Behind::World, .hud = HudState::FabledHarvest}};

void FabledHarvestJoinView::OnCreate() {
    OnTap(_joinButton, &FabledHarvestJoinView::Enter);
    OnTap(_closeButton, &FabledHarvestJoinView::GoBack);
}

void FabledHarvestJoinView::OnOpen(const PlaceEntity& place) {
    if (place) _entity = place;
    if (!_entity) return GoBack();
    _event = _entity->static_object().fabled_harvest();
    _title->SetText(_entity->static_object().title());
    if (const auto* card = _cards->FabledHarvestCard(_event.difficulty())) _card->Show(*card);
    Show();
    _follow.Stop();
    _follow = Follow();
}

// Rooms come and fill while the player thinks.
Task<> FabledHarvestJoinView::Follow() {
    const std::string ids[] = {_event.id()};
    while (true) {
        const auto reply = co_await _harvest->GetFabledHarvestEvents(ids);
        if (reply.Success() && reply->events_size()) _event = reply->events(0);
        Show();
        co_await Seconds(2);
    }
}

static const FabledHarvestRoomProto* OpenRoom(const FabledHarvestEventProto& event, const Settings& settings,
                                              int64_t now) {
    for (const auto& entry : event.rooms())
        if (!IsGameOver(entry.value(), settings, event.difficulty(), now) &&
            entry.value().players_size() < settings.max_players_per_room())
            return &entry.value();
    return nullptr;
}

FabledHarvestJoinView::Stage FabledHarvestJoinView::Now() const {
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const int64_t now = Utils::Epoch::CurrentLong();
    for (const Inventory::JoinedFabledHarvestGameProto& game :
         _inventory->Held().All<Inventory::JoinedFabledHarvestGameProto>()) {
        if (game.game_id() != _event.id() || HasRedeemed(game)) continue;
        for (const auto& entry : _event.rooms())
            if (entry.key() == game.room_id() &&
                ReadyToRedeemRewards(entry.value(), settings, _event.difficulty(), now))
                return Stage::Claim;
        return Stage::Rejoin;
    }
    if (!HasEventStarted(_event, now)) return Stage::Coming;
    if (HasEventFinished(_event, settings, now + 6)) return Stage::Over;
    return OpenRoom(_event, settings, now) ? Stage::Join : Stage::Start;
}

void FabledHarvestJoinView::Show() {
    static constexpr struct {
        const char *button, *news;
    } kStages[] = {{"Start a harvest", "It has not begun yet."},
                   {"Start a harvest", "Throw dice with others. Whoever lives here comes along."},
                   {"Join", "Others are waiting for you."},
                   {"Rejoin", "Your game is on!"},
                   {"Collect Rewards!", "Your game is over."},
                   {"Start a harvest", "The event has ended."}};
    const Stage stage = Now();
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const auto* room = OpenRoom(_event, settings, Utils::Epoch::CurrentLong());
    _joinButton->SetTextKey(kStages[size_t(stage)].button);
    _joinButton->SetInteractable(stage != Stage::Coming && stage != Stage::Over);
    _news->SetTextKey(kStages[size_t(stage)].news);
    _players->SetText(std::to_string(room ? room->players_size() : 0) + "/" +
                      std::to_string(settings.max_players_per_room()));
    _cost->Show(stage == Stage::Start || stage == Stage::Join);
    _cost->SetText(std::to_string(settings.ticket_cost_to_enter_game()));
    _time->SetTimerExpiration(stage == Stage::Coming ? _event.start_time_s()
                                                     : EventEndTime(_event, settings));
    _difficulty->Show<Panel>(5, [&](Panel& mark, size_t i) {
        mark.SetStyle(int(i) < _event.difficulty() ? "dot dotGolden" : "dot");
    });
}

Task<> FabledHarvestJoinView::Enter() {
    const Stage stage = Now();
    if (stage == Stage::Start || stage == Stage::Join) {
        const auto reply = co_await _harvest->JoinFabledHarvest(_event.id(), false);
        // Also when no answer came: only the inventory knows whether the ticket is gone.
        co_await _inventory->RequestInventoryAndPoiCollection();
        if (!reply.Success() && Now() != Stage::Rejoin) co_return;
    }
    Fire(Instead(kFabledHarvestLobby, _event.id()));
}

}  // namespace Orvex
