#include "minigames/fabledharvest/FabledHarvestLobby.h"

#include "app/widgets/UITimer.h"
#include "minigames/fabledharvest/HarvestPlayer.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/HarvestApi.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static const ShownBy<FabledHarvestLobby> kRow{kFabledHarvestLobby};

void FabledHarvestLobby::OnCreate() {
    OnTap(_backButton, &FabledHarvestLobby::GoBack);
    OnTap(_readyButton, &FabledHarvestLobby::GetReady);
    OnTap(_startButton, &FabledHarvestLobby::StartNow);
    _startButton->Hide();
}
void FabledHarvestLobby::OnOpen(const std::string& gameId) {
    _gameId = gameId;
    Wait();
}

Task<> FabledHarvestLobby::Wait() {
    constexpr float kPause = 2;
    const int early = _gameMaster->FabledHarvestProperties().game_countdown_timer_seconds();
    double next = 0;
    while (true) {
        if (Loop().clock.gameTime >= next) {
            co_await Ask();
            next = Loop().clock.gameTime + kPause;
        }
        if (_record.has_room() && Utils::Epoch::CurrentLong() >= _record.room().start_time_s() - early) break;
        co_await Seconds(0.2f);
    }
    Fire(Instead(kFabledHarvestGame, _record));
}

Task<> FabledHarvestLobby::Ask() {
    const auto reply = co_await _harvest->GetOrUpdateFabledHarvest(_gameId, {}, false, _isReady);
    if (!reply.Success()) co_return;
    _record = *reply;
    std::vector<std::string> unknown;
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
    _players->Show<HarvestPlayer>(shown.size(), [&](HarvestPlayer& player, size_t i) {
        player.Show(_known[shown[i]->player_id()], shown[i]->is_totem());
        player.SetReady(shown[i]->is_ready());
    });
    const auto ready = std::ranges::count_if(shown, [](const auto* player) { return player->is_ready(); });
    _count->SetText(std::to_string(ready) + "/" + std::to_string(shown.size()));
    _time->SetTimerExpiration(_record.room().start_time_s());
    _startButton->Show(size_t(ready) == shown.size());
    _readyButton->Show(!_startButton->Host().Active());
    _readyButton->SetTextKey(_isReady ? "Not yet" : "I'm ready!");
}

Task<> FabledHarvestLobby::GetReady() {
    _isReady = !_isReady;
    co_await Ask();
}
Task<> FabledHarvestLobby::StartNow() {
    const auto reply = co_await _harvest->StartFabledHarvestNow(_gameId);
    if (reply.Success()) _record = *reply;
    Show();
}

}  // namespace Orvex
