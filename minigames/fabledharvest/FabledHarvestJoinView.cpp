/*
 * Shows the harvest at one settlement and lets the player start, join, rejoin or claim it, in
 * person or through the totem. OnOpen keeps the place, and Follow then asks for the event again
 * and again and redraws with Show. Now derives the stage from the inventory and the event; the
 * button, its texts, the costs and Enter all go by that stage, so they agree. Enter runs Join for
 * a new game and just SendTotem for one already joined, then opens the lobby. OnUpdate keeps
 * _needsTotem in step as the player or the totem moves.
 */
#include "minigames/fabledharvest/FabledHarvestJoinView.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "app/widgets/UrlImageLoader.h"
#include "avatar/CustomUiAvatar.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/core/Log.h"
#include "minigames/fabledharvest/HarvestClock.h"
#include "minigames/fabledharvest/HarvestHelp.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "minigames/widgets/TicketsPrompt.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/PingApi.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"
#include "services/player/PlayerApi.h"
#include "world/hud/HearthlightController.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapObjects.h"
#include "world/objects/panels/PoiBannerUi.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

using namespace FabledHarvest;
using Joined = Inventory::JoinedFabledHarvestGameProto;

static const ShownBy<FabledHarvestJoinView> kRow{kFabledHarvestJoin,
                                                 {.behind = Behind::World, .hud = HudState::FabledHarvest}};

static constexpr char kHelpKnown[] = "FabledHarvestHelp";

void FabledHarvestJoinView::OnCreate() {
    OnTap(_joinButton, &FabledHarvestJoinView::Enter);
    OnTap(_enterButton, &FabledHarvestJoinView::EnterSettlement);
    OnTap(_helpButton, &FabledHarvestJoinView::Help);
    OnTap(_socialButton, [this] { _hearthlight->Open(""); });
    OnTap(_closeButton, &FabledHarvestJoinView::Leave);
    OnTap(_infoButton, [this] {
        Fire(GPSInRangeSignal{_entity, [this] { Fire(ShowPOIInfo{.ShowExpandedView = true}); }});
    });
    OnTap(_totemCost, [this] { _guide->Show(); });
    OnTap(_guideClose, [this] { _guide->Hide(); });
    _socialButton->Show(_hearthlight->IsAvailable());
    _sender->KeepWhileHidden();  // by the lobby
    _invitation->Hide();
    _notice->Hide();
    _guide->Hide();
    // Takes the countdown away by itself once its time has run out.
    _start->DisableOnExpiration = _start->Host();
    _sound->PlaySfx("wm_poi_whoosh_in");
    // The button pulses until the help has been opened once. The tween loops without end, so Help
    // has to kill it and reset the scale.
    if (!_inventoryManager->IsTutorialStepCompleted(kHelpKnown))
        _flash =
            Scale(_helpButton->Host(), glm::vec3(1.15f), 1).SetEase(Ease::InOutQuad).SetLoops(-1, Loop::Yoyo);
    On<InvitedToFabledHarvest>([this](const InvitedToFabledHarvest& signal) { Greet(signal.SenderId); });
}

void FabledHarvestJoinView::OnOpen(const PlaceEntity& place) {
    // An empty place keeps the one from before; with neither there is nothing to show.
    if (place) _entity = place;
    if (!_entity) return GoBack();
    _event = _entity->static_object().fabled_harvest();
    _title->SetText(_entity->static_object().title());
    _photo->ShowImage(_entity->static_object().image_url());
    if (const auto* card = _cards->FabledHarvestCard(_event.difficulty())) _card->Show(*card);
    _needsTotem = RequiresTotem();
    // Stops the earlier loop before a new one is started, so that two don't redraw the same view.
    _follow.Stop();
    // Without a way to take part only the help opens, and Help leaves the screen when it closes.
    if (!CanAct()) {
        _follow = Help();
        return;
    }
    _elsewhere = LookElsewhere();
    Show();
    _follow = Follow();
}

void FabledHarvestJoinView::OnUpdate() {
    // While joining, sending the totem can itself change RequiresTotem, and a redraw or Leave
    // would then break into the join. Without an entity RequiresTotem can't be asked at all.
    if (!_entity || _isJoining || _needsTotem == RequiresTotem()) return;
    _needsTotem = !_needsTotem;
    CanAct() ? Show() : Leave();
}

void FabledHarvestJoinView::Leave() {
    _sound->PlaySfx("wm_poi_whoosh_out");
    GoBack();
}

// --- Where the player stands

bool FabledHarvestJoinView::IsInReach() const {
    // A place that isn't found among the map objects counts as out of reach.
    const IPoiEnterable* place = _mapObjects->FindEnterable(_entity->id());
    return place && place->InRange();
}
// The totem is to harvest in the player's place.
bool FabledHarvestJoinView::RequiresTotem() const {
    const bool isItsWorld = _totem->IsTotemModeActivated();
    // Where moving costs something, the totem is needed exactly when the player is in its world.
    if (_gameMaster->TotemMoveCost()) return isItsWorld;
    // Otherwise it is needed in its world or out of reach, unless it already stands there. A
    // player far away with the totem elsewhere gets true; once the totem has arrived, false.
    return (isItsWorld || !IsInReach()) && !_totem->InRangeOfEntity(_entity->id());
}
// Where it costs something to move the totem, nobody sends it from here.
bool FabledHarvestJoinView::CanAct() const {
    return _totem->IsTotemModeActivated() || IsInReach() ||
           (!_gameMaster->TotemMoveCost() && _totem->IsTotemFeatureAvailable());
}
int FabledHarvestJoinView::Tickets() const {
    // Timed and ordinary tickets pay alike, so both count.
    return _inventory->Balances().fabled() + _inventory->Balances().fabled_timed();
}

// --- What is going on

// Rooms come and fill while the player thinks.
Task<> FabledHarvestJoinView::Follow() {
    const std::string ids[] = {_event.id()};
    while (Now() != Stage::Over) {
        const auto reply = co_await _harvest->GetFabledHarvestEvents(ids);
        // A failed or empty answer keeps the last known event. Show still runs, because the
        // passing time alone can change the stage.
        if (reply.Success() && reply->events_size()) _event = reply->events(0);
        Show();
        co_await Seconds(2);
    }
    // The loop ends before it has drawn Stage::Over, so that is done here.
    Show();
}

// Who still plays in another settlement has to end that first.
Task<> FabledHarvestJoinView::LookElsewhere() {
    const Joined* latest = nullptr;
    // Of the unredeemed games in other settlements only the one joined last is looked at.
    for (const Joined& game : _inventory->Held().All<Joined>())
        if (game.game_id() != _event.id() && !HasRedeemed(game) &&
            (!latest || game.join_time() > latest->join_time()))
            latest = &game;
    // A found game blocks joining until the server has answered.
    _playsElsewhere = latest;  // until the answer comes
    if (!latest) co_return;
    const auto reply = co_await _harvest->GetOrUpdateFabledHarvest(latest->game_id(), {}, false, false);
    // A failed answer clears the block, so a lost connection doesn't keep the player out. latest
    // isn't used after the wait, as the inventory may have changed by then.
    _playsElsewhere = reply.Success() && !IsGameOver(*reply, _gameMaster->FabledHarvestProperties(),
                                                     Utils::Epoch::CurrentLong());
    Show();
}

// Gives the first room that is still on and has a free place, or null. The pointer leads into the
// event, so it must not be kept across a wait in which Follow may replace _event.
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
    // The player's own unredeemed game comes before the event's times, so rewards can still be
    // claimed when the event is over.
    for (const Joined& game : _inventory->Held().All<Joined>()) {
        if (game.game_id() != _event.id() || HasRedeemed(game)) continue;
        for (const auto& entry : _event.rooms())
            if (entry.key() == game.room_id() &&
                ReadyToRedeemRewards(entry.value(), settings, _event.difficulty(), now))
                return HasWonRewards(entry.value(), settings, _event.difficulty()) ? Stage::Claim
                                                                                   : Stage::Lost;
        // Also reached when the event doesn't list the joined room, so the player can still get
        // back to it.
        return Stage::Rejoin;
    }
    if (!HasEventStarted(_event, now)) return Stage::Coming;
    // Looks six seconds ahead: an event that finishes at 1000 counts as over from about 994, so
    // nobody starts a game in its last moments.
    if (HasEventFinished(_event, settings, now + 6)) return Stage::Over;
    return OpenRoom(_event, settings, now) ? Stage::Join : Stage::Start;
}

int64_t FabledHarvestJoinView::Begins(const FabledHarvestRoomProto& room) const {
    // With a start at 1000 and a countdown of 10 seconds, the room begins at 990.
    return room.start_time_s() - _gameMaster->FabledHarvestProperties().game_countdown_timer_seconds();
}
int64_t FabledHarvestJoinView::Ends(const FabledHarvestRoomProto& room) const {
    // An unknown difficulty has no game time; the room then ends at its start.
    return room.start_time_s() +
           GameSeconds(_gameMaster->FabledHarvestProperties(), _event.difficulty()).value_or(0);
}
// Whoever joined now would see the countdown, and never throw.
bool FabledHarvestJoinView::IsNearlyOver(const FabledHarvestRoomProto& room) const {
    // If the buffer were 2 and the countdown 10 seconds, someone joining at 1000 would arrive at
    // 1012, too late for a room that ends at 1012 or before.
    const int64_t arrival = Utils::Epoch::CurrentLong() + UI::UITimer::BufferTime.count() +
                            _gameMaster->FabledHarvestProperties().game_countdown_timer_seconds();
    return arrival >= Ends(room);
}

// Why the button that is there can't be used; null when it can.
const char* FabledHarvestJoinView::Obstacle(Stage stage, const FabledHarvestRoomProto* room) const {
    static constexpr char kNoTotem[] =
        "A totem joins others, but begins nothing. Come here to start a harvest!";
    if (stage == Stage::Coming) return "The Fabled Harvest has not begun yet.";
    if (stage == Stage::Over) return "The event has ended.";
    // Rejoining and collecting are never blocked; the checks below concern new games.
    if (stage != Stage::Start && stage != Stage::Join) return nullptr;
    if (_playsElsewhere) return "You must wait for your current game to end before joining a new one.";
    // Has to come before the next check, which reads the room without asking whether there is one.
    if (_needsTotem && !room) return kNoTotem;
    if (_needsTotem && IsTotemNumberFull(*room, _gameMaster->FabledHarvestProperties()))
        return "There is no room for another totem.";
    if (room && IsNearlyOver(*room)) return "This game is nearly over. Another can begin in a moment.";
    return nullptr;
}

void FabledHarvestJoinView::Show() {
    // Indexed by the value of Stage, so the rows must keep the order of its enumerators.
    static constexpr struct {
        const char *button, *news;
    } kStages[] = {{"Start a harvest", ""},
                   {"Start a harvest", "Throw dice with others. Whoever lives here comes along."},
                   {"Join", "Others are waiting for you."},
                   {"Rejoin", "Your game is on!"},
                   {"Collect Rewards!", "Your game is over."},
                   {"See the result", "Your game is over."},
                   {"", ""}};
    const Stage stage = Now();
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const auto* room = OpenRoom(_event, settings, Utils::Epoch::CurrentLong());
    const char* obstacle = Obstacle(stage, room);
    _joinButton->SetTextKey(kStages[size_t(stage)].button);
    _joinButton->SetInteractable(!obstacle);
    _joinButton->Show(stage != Stage::Over);
    _news->SetStyle(stage == Stage::Over ? "lacks" : "");
    // The countdown is over and the room still has a place, so the news and the timer change from
    // the start to the end.
    const bool isOn = stage == Stage::Join && Begins(*room) <= Utils::Epoch::CurrentLong();
    _news->SetTextKey(obstacle ? obstacle
                      : isOn   ? "Others are throwing already. You can still join in."
                               : kStages[size_t(stage)].news);
    _players->SetText(std::to_string(room ? room->players_size() : 0) + "/" +
                      std::to_string(settings.max_players_per_room()));
    const int totems = room ? TotemPlayerCount(*room) : 0;
    // Shown when a totem takes part already or the player would bring one.
    _totems->Show(totems > 0 || _needsTotem);
    _totems->SetText(std::to_string(totems) + "/" + std::to_string(settings.max_totems_per_room()));
    ShowCosts(stage);
    _time->Follow(_event);
    _time->Show(stage != Stage::Over);
    _start->SetPrefix(isOn ? "Ends in" : "Starts in");
    // Runs to the end of a game under way or to the beginning of one that waits. In other stages
    // it gets 0.
    _start->SetTimerExpiration(stage != Stage::Join ? 0 : isOn ? Ends(*room) : Begins(*room), !isOn);
    _faction->Show(_totem->IsTotemModeActivated());
    _difficulty->Show<Panel>(5, [&](Panel& mark, size_t i) {
        mark.SetStyle(int(i) < _event.difficulty() ? "dot dotGolden" : "dot");
    });
    // The flag is reached, and set, only with a single player in the room, so the notice comes
    // once at most and not for a fuller room.
    if (room && room->players_size() == 1 && !std::exchange(_hasTold, true))
        TellWhoStarted(room->starting_player_id());
}

void FabledHarvestJoinView::ShowCosts(Stage stage) {
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const auto& owned = _inventory->Balances();
    const bool costs = stage == Stage::Start || stage == Stage::Join;
    // Draws a price and the balance beside it, for tickets or coins and again for totem tokens. A
    // balance equal to the cost is enough.
    const auto show = [](Graphic& price, Label& held, bool isShown, const char* icon, int cost, int balance) {
        price.Show(isShown);
        price.SetStyle(balance < cost ? "tally lacks" : "tally");
        price.SetIcon(icon);
        price.SetText(std::to_string(cost));
        held.SetIcon(icon);
        held.SetText(std::to_string(balance));
    };
    // Entry is paid in tickets or in coins, never both. The timed icon appears as soon as one
    // timed ticket is held.
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_TICKETING))
        show(*_cost, *_tickets, costs, owned.fabled_timed() > 0 ? "eventTicketTimed" : "eventTicket",
             settings.ticket_cost_to_enter_game(), Tickets());
    else
        show(*_cost, *_tickets, costs, "coin", settings.cost_to_enter_game(), owned.gold());
    const int tokens = _gameMaster->TotemProperties().totem_fabled_harvest_cost();
    show(*_totemCost, *_tokens, costs && _needsTotem, "totemToken", tokens, owned.totem());
    _tokens->Show(_needsTotem);
    _hint->SetText(Scope().Get<PlatformAPI::LocalizationManager>().Format(
        "To send your Totem to a Fabled Harvest you need <b>{0}</b> <sprite name=\"totem\">.", tokens));
    // Nothing is paid in person or within the grace period. The paid way is offered only for a
    // place the player has discovered.
    const bool isFree = !_needsTotem || _totem->InsideGracePeriod(_entity->id(), true);
    _enterButton->Show(!_isInvited && (isFree || _mapObjects->HasPlayerDiscoveredPoi(*_entity)));
    _enterButton->SetIcon(isFree ? "" : "totemToken");
    if (isFree)
        _enterButton->SetTextKey("Enter settlement");
    else
        _enterButton->SetText(std::to_string(_gameMaster->TotemSettlementAccessCost()) + "  " +
                              Scope().Get<PlatformAPI::LocalizationManager>().Text("Enter"));
}

Task<> FabledHarvestJoinView::TellWhoStarted(std::string playerId) {
    // The id is moved into the coroutine's own array, so it lasts as long as the request.
    const std::string ids[] = {std::move(playerId)};
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    if (!reply.Success() || !reply->players_size()) co_return;
    _notice->SetText(Scope().Get<PlatformAPI::LocalizationManager>().Format("Player {0} started a game",
                                                                            reply->players(0).nickname()));
    _notice->Show();
    co_await Seconds(2);
    _notice->Hide();
}

Task<> FabledHarvestJoinView::Greet(std::string senderId) {
    // Set before the wait, because Follow keeps calling ShowCosts, which would otherwise bring the
    // enter button back.
    _isInvited = true;
    _enterButton->Hide();
    const std::string ids[] = {std::move(senderId)};
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    // Without a name the greeting stays away, but the enter button remains hidden.
    if (!reply.Success() || !reply->players_size()) co_return;
    const auto& player = reply->players(0);
    _invitation->Show();
    _sender->SetAvatar(player.avatar(), player.faction());
    _invites->SetText(
        Scope().Get<PlatformAPI::LocalizationManager>().Format("{0} has invited you!", player.nickname()));
}

// Who can't take part from here sees nothing else.
Task<> FabledHarvestJoinView::Help() {
    if (!_inventoryManager->IsTutorialStepCompleted(kHelpKnown))
        _inventoryApi->AddPlayerCompletedTutorialStep(kHelpKnown);
    _flash.Kill();
    _helpButton->Host().SetLocalScale(glm::vec3(1));
    co_await Ask<HarvestHelp>(*this, _event);
    // Checked again after the help has closed, as the player may have moved into or out of reach
    // meanwhile.
    if (!CanAct()) Leave();
}

// --- What the player does

Task<> FabledHarvestJoinView::Enter() {
    // Taken once, before the waits, so the way chosen doesn't change when Follow brings a new
    // event.
    const Stage stage = Now();
    bool isIn;
    _isJoining = true;
    if (stage == Stage::Start || stage == Stage::Join)
        isIn = co_await Join();
    else
        isIn = co_await SendTotem();
    _isJoining = false;
    // After a failure the view stays open and Follow goes on, so the player can try again.
    if (!isIn) co_return;
    _follow.Stop();
    Open(kFabledHarvestLobby, _event.id());
}

Task<bool> FabledHarvestJoinView::Join() {
    const bool takesTickets = _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_TICKETING);
    const auto& settings = _gameMaster->FabledHarvestProperties();
    while (true) {
        // What is still missing: a cost of 1 with none held gives 1, with three held -2. Anything
        // below 1 is enough, and the loop counts again after each prompt.
        const int tickets = takesTickets ? settings.ticket_cost_to_enter_game() - Tickets() : 0;
        const int totems = _needsTotem ? _gameMaster->TotemProperties().totem_fabled_harvest_cost() -
                                             _inventory->Balances().totem()
                                       : 0;
        if (tickets < 1 && totems < 1) break;
        if (!co_await Ask<TicketsPrompt>(*this, tickets, totems)) co_return false;
        Show();
    }
    // The prompt may have been open for a while, so the room may have filled or the event ended
    // since the tap.
    if (Obstacle(Now(), OpenRoom(_event, settings, Utils::Epoch::CurrentLong()))) co_return false;
    if (!takesTickets && _inventory->Balances().gold() < settings.cost_to_enter_game()) {
        Open(kIapShop, {"general:minigames"});
        co_return false;
    }
    // The totem is sent before the join, so a failed move costs no entry.
    if (!co_await SendTotem()) co_return false;
    const bool isTotem = _needsTotem && !_totem->InRangeOfEntity(_entity->id());
    const auto reply = _harvest->JoinFabledHarvest(_event.id(), isTotem);
    // Started before the reply is awaited and awaited after it, so the inventory is up to date
    // when Now reads it below.
    Task<> reading = _deals->Follow(reply);
    co_await reply;
    if (reply.Success()) _ping->GetMapObjectById(_entity->id(), _entity);
    // Also when no answer came: only the inventory knows whether the ticket is gone.
    co_await reading;
    // Decided by the inventory and not by the reply: a join whose answer got lost still shows as
    // Stage::Rejoin.
    const bool isIn =
        Now() == Stage::Rejoin && !HasEventFinished(_event, settings, Utils::Epoch::CurrentLong());
    if (!isIn) _deals->TellIfLost(reply);
    co_return isIn;
}

// False if it is needed and can't get there.
Task<bool> FabledHarvestJoinView::SendTotem() {
    // Where moving costs something the totem isn't sent from here, which counts as success.
    if (!_needsTotem || _gameMaster->TotemMoveCost()) co_return true;
    const auto place = [this] { return _totem->SilentPlaceTotem(_entity->id()); };
    const auto reply = co_await UntilAnswered(*this, place);
    if (!reply.Success()) {
        Log::Error("Failed to move totem: " + std::string(reply.ResultName()));
        co_return false;
    }
    // It is there a moment later.
    const double latest = Loop().clock.gameTime + 5;
    co_await Until([this, latest] {
        return _totem->IsTotemModeActivated() || _totem->SilentActivateTotemMode() ||
               Loop().clock.gameTime > latest;
    });
    co_return true;
}

Task<> FabledHarvestJoinView::EnterSettlement() {
    // A copy, as it is still used after the waits and after GoBack.
    const std::string id = _entity->id();
    if (_needsTotem && !_totem->InsideGracePeriod(id, true)) {
        using Reply = Iap::AccessSettlementResponseProto;
        // Asked before the totem is sent, so it isn't moved for a player who can't pay.
        if (_inventory->Balances().totem() < _gameMaster->TotemSettlementAccessCost())
            co_return Open(kIapShop, {"Totems"});
        if (!co_await SendTotem()) co_return;
        // Whoever has access by then gets in without paying.
        const auto access = [this, &id] { return _totem->AccessSettlement(id); };
        // Keeps a second tap from asking for paid access twice while the first is unanswered.
        _enterButton->SetInteractable(false);
        const auto reply = co_await UntilAnswered(*this, access);
        _enterButton->SetInteractable(true);
        _deals->Follow(reply);
        // The balance held here may be out of date, so the server's refusal leads to the shop as
        // well.
        if (reply.ResultCode() == Reply::NOT_ENOUGH_RESOURCES) co_return Open(kIapShop, {"Totems"});
        if (!reply.Success()) co_return;
    }
    // This view closes first, so that it isn't left open when the settlement is entered.
    GoBack();
    Fire(EnterFromFabledHarvest{id});
}

}  // namespace Orvex
