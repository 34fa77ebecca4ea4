/*
 * Runs the waiting room of an event, from opening until the game screen takes its place. OnOpen
 * starts two coroutines side by side: LookAround fetches the event, its place and the friends
 * once, while Wait polls the room through Ask and watches the clock. Both end up in Show, which
 * redraws from the fields they fill, so it has to cope with parts that have not arrived yet. Begin
 * is the one way into the game, reached when the time is up or through StartNow, and it hands over
 * the latest _record.
 */
#include "minigames/fabledharvest/FabledHarvestLobby.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/widgets/UITimer.h"
#include "app/widgets/UrlImageLoader.h"
#include "avatar/AvatarSignals.h"
#include "avatar/PersonRow.h"
#include "minigames/fabledharvest/HarvestPlayer.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/HarvestApi.h"
#include "services/minigames/FabledHarvest.h"
#include "services/player/PlayerApi.h"
#include "services/social/SocialApi.h"
#include "world/WorldSignals.h"
#include "world/hud/HearthlightController.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

static const ShownBy<FabledHarvestLobby> kRow{kFabledHarvestLobby};

void FabledHarvestLobby::OnCreate() {
    OnTap(_backButton, &FabledHarvestLobby::GoBack);
    OnTap(_inviteButton, &FabledHarvestLobby::Invite);
    OnTap(_readyButton, &FabledHarvestLobby::GetReady);
    OnTap(_startButton, &FabledHarvestLobby::StartNow);
    // Hidden until there is something to base them on: LookAround shows the invite button, Show
    // the other two.
    _inviteButton->Hide();
    _startButton->Hide();
    _readyButton->Hide();
}
void FabledHarvestLobby::OnOpen(const std::string& gameId) {
    _gameId = gameId;
    // An old room left in here could have a start time already past, and would end the new wait if
    // the first request failed.
    _record.Clear();
    // Those who meet here leave for the island within a few seconds of each other.
    _early = _gameMaster->FabledHarvestProperties().game_countdown_timer_seconds() + OrvRandom::Range(0, 4);
    _sound->PlaySfx("wm_poi_whoosh_in");
    // The loop of an earlier opening is stopped first, so that two don't poll and count down
    // together.
    _waiting.Stop();
    _waiting = Wait();
    LookAround();
}

Task<> FabledHarvestLobby::Wait() {
    constexpr float kPause = 5;
    double next = 0;
    int64_t before = 0;
    while (true) {
        // The first pass asks at once, as next is 0. After that the pause is counted from the
        // reply, not from the request, so slow replies don't pile up.
        if (Loop().clock.gameTime >= next) {
            co_await Ask();
            next = Loop().clock.gameTime + kPause;
        }
        // Worked out anew on each pass, so a start time changed by the server counts from the next
        // reply. For a start at 1000, _early 12 and the time 973, 15 seconds are left.
        const int64_t left = _record.room().start_time_s() - _early - Utils::Epoch::CurrentLong();
        // Without a room the start time reads as 0 and left is far below zero, so has_room() keeps
        // an empty record from starting the game.
        if (_record.has_room() && left <= 0) break;
        // The loop comes by about five times a second. Comparing with the previous value lets each
        // of these marks be told once.
        if (std::exchange(before, left) != left && (left == 30 || left == 15 || left == 10 || left == 5))
            TellSocialApp(_texts->FormatWithFallback("3ED25C4DFEE4EBB8E516AD3EC61F69BA",
                                                     "The event will start in {0} seconds!", left),
                          2000);
        co_await Seconds(0.2f);
    }
    Begin();
}
void FabledHarvestLobby::Begin() {
    // Wait calls this as its last step, so _waiting may be the very task that is running this
    // line.
    _waiting.Abandon();
    if (!_screens->IsOpen(Id())) return;  // the player is just leaving
    TellSocialApp(_texts->GetTextWithFallback("C1952E0226213C5936A4E539D41D585D", "The event has started!"),
                  10'000);
    if (_socialApp) _socialApp->HideWebview();
    _screens->BringToFront(Id());  // whatever the player looks at meanwhile
    Fire(CloseScreenSignal{kFabledHarvestJoin});
    Fire(Instead(kFabledHarvestGame, _record));
}

// Players may look in there while they wait.
void FabledHarvestLobby::TellSocialApp(const std::string& news, int64_t milliseconds) {
    // The social app is an optional injection, so it may be null here.
    if (_socialApp && _socialApp->IsOpen())
        _socialApp->SendExternalNotification(
            _texts->GetTextWithFallback("E35A0D46EC8E4303C84854121FAEAF06", "Fabled Harvest"), news,
            milliseconds);
}

// Where this is, and who of those who come is a friend.
Task<> FabledHarvestLobby::LookAround() {
    const std::string ids[] = {_gameId};
    const auto events = co_await _harvest->GetFabledHarvestEvents(ids);
    // If the request fails, _event keeps what it had, and Show takes an empty id to mean that
    // nothing is known yet.
    if (events.Success() && events->events_size()) _event = events->events(0);
    if (const auto place = Scope().Get<MapObjects>().GetMapEntity(_event.poi_id())) {
        _place->SetText(place->static_object().title());
        _photo->ShowImage(place->static_object().image_url());
    }
    // Loaded before the invite button appears, since Invite takes an empty set to mean that the
    // player has no friends.
    _friends = co_await _social->GetFriendIds();
    _inviteButton->Show(_gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_INVITE_FRIENDS));
    Show();
}

Task<> FabledHarvestLobby::Ask() {
    // Each poll carries the player's own readiness, so a change that failed to get through goes
    // out again with the next one.
    const auto reply = co_await _harvest->GetOrUpdateFabledHarvest(_gameId, {}, false, _isReady);
    if (!reply.Success()) co_return;
    _record = *reply;
    std::vector<std::string> unknown;
    // Profiles are kept in _known, so only newcomers are looked up.
    for (const auto& player : _record.room().players())
        if (!_known.contains(player.player_id())) unknown.push_back(player.player_id());
    if (!unknown.empty()) {
        const auto players = co_await _playerApi->GetPlayerInfo(unknown);
        for (const auto& player : players->players()) _known[player.player_id()] = player;
    }
    Show();
}

void FabledHarvestLobby::Show() {
    std::vector<const FabledHarvest::PlayerFabledHarvestStateProto*> shown;
    for (const auto& player : _record.room().players())
        if (_known.contains(player.player_id())) shown.push_back(&player);
    const bool showsProfiles = _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_LOBBY_VIEW_PLAYER_PROFILES);
    _players->Show<HarvestPlayer>(shown.size(), [&](HarvestPlayer& player, size_t i) {
        const std::string& id = shown[i]->player_id();
        player.Show(_known[id], shown[i]->is_totem());
        player.SetFriend(_friends.contains(id));
        player.SetReady(shown[i]->is_ready());
        // The id is copied into the handler, because a tap can come after _record has changed.
        if (showsProfiles) player.OnTapped([this, id] { Open(kPlayerInfo, id); });
    });
    const auto ready =
        size_t(std::ranges::count_if(shown, [](const auto* player) { return player->is_ready(); }));
    // With nobody shown, 0 of 0 would count as all ready, hence the check for empty. With three
    // shown and two ready, the count reads 2/3 and the start button stays hidden.
    const bool canHurry = _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_QUICK_START) && !shown.empty();
    const bool allReady = ready == shown.size();
    _count->Show(canHurry && !allReady);
    _count->SetText(std::to_string(ready) + "/" + std::to_string(shown.size()));
    _time->SetTimerExpiration(_record.room().start_time_s() - _early);
    _startButton->Show(canHurry && allReady);
    _readyButton->Show(canHurry);
    _readyButton->SetStyle(_isReady ? "" : "primary");
    _readyButton->SetTextKey(_isReady ? "Not yet" : "I'm ready!");
    _note->SetTextKey(allReady ? "Everybody is here and ready."
                               : "When all are ready, it can begin at once.");
    _note->Show(canHurry);
    const auto& settings = _gameMaster->FabledHarvestProperties();
    const bool isOver = FabledHarvest::HasEventFinished(_event, settings, Utils::Epoch::CurrentLong());
    // An event that hasn't loaded keeps the way back open. Only one known to be over hides the
    // button.
    _backButton->Show(_event.id().empty() || !isOver);
}

Task<> FabledHarvestLobby::GetReady() {
    _isReady = !_isReady;
    // Sent at once instead of with the next poll, and the redraw after a good reply changes the
    // button.
    co_await Ask();
}

Task<> FabledHarvestLobby::StartNow() {
    if (!co_await Confirm(*this, "Start now?", "Whoever comes later finds the game already running.",
                          "Start now", "Not yet"))
        co_return;
    co_await Ask();  // somebody may have thought better of it
    // Checks the whole room, while the button went by the players shown, which may be fewer.
    if (!std::ranges::all_of(_record.room().players(), [](const auto& player) { return player.is_ready(); }))
        co_return;
    const auto reply = co_await _harvest->StartFabledHarvestNow(_gameId);
    if (!reply.Success()) co_return Show();
    // Stored before Begin, which passes _record on to the game.
    _record = *reply;
    Begin();
}

Task<> FabledHarvestLobby::Invite() {
    if (!_friends.empty()) {
        Open(kInviteToHarvest, {_gameId, _event.poi_id(), _record.room().id()});
        co_return;
    }
    const bool adds =
        co_await Confirm(*this, "Nobody to invite yet",
                         "Add friends, and you can call them to your harvests.", "Add a friend", "Not now");
    if (adds) Open(kAddFriend);
}

}  // namespace Orvex
