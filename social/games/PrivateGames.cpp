#include "social/games/PrivateGames.h"

#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/season/SeasonUtility.h"
#include "services/social/PrivateGameApi.h"

namespace Orvex {

using Inventory::PrivateGameStatusProto;
using Utils::Epoch;

std::string MomentText(int64_t seconds) {
    const DateTime moment = Epoch::FromEpochTime(seconds).ToLocal();
    return FormatValue(moment, "d MMM yyyy") + ", " + FormatValue(moment, "t");
}

std::shared_ptr<const PrivateGames::Game> PrivateGames::Find(std::string_view id) const {
    const auto found = std::ranges::find(_games, id, [](const auto& game) { return game->id(); });
    return found == _games.end() ? nullptr : *found;
}

GamePhase PrivateGames::PhaseOf(const Game& game) const {
    const auto* status = _inventory->Held().Find<PrivateGameStatusProto>(game.id());
    return Orvex::PhaseOf(game, status && status->status() == Event::INVITED, Epoch::CurrentLong());
}
bool PrivateGames::IsUnclaimed(const Game& game) const {
    const int place = PlaceOf(game, Me());
    return place >= 0 && PhaseOf(game) == GamePhase::Ended &&
           !game.sorted_player_records(place).reward_claimed();
}
int PrivateGames::InUse() const {
    return int(std::ranges::count_if(_games, [this](const auto& game) {
        const GamePhase phase = PhaseOf(*game);
        return phase == GamePhase::Pending || phase == GamePhase::Running;
    }));
}

bool PrivateGames::CanPay() const { return _inventory->Balances().gold() >= Price(); }

GameCalendar PrivateGames::Calendar() const {
    return {.minDays = _gameMaster->PrivateGameMinDays(),
            .maxDays = _gameMaster->PrivateGameMaxDays(),
            .daysBeforeSeasonEnd = _gameMaster->PrivateGameMaxDayThreshold(),
            .seasonEnd = Epoch::FromEpochTime(_seasons->Current().end_time()).ToLocal()};
}
bool PrivateGames::IsOutOfSeason() const {
    const GameCalendar calendar = Calendar();
    const auto margin = std::chrono::days(calendar.daysBeforeSeasonEnd + calendar.minDays + 1);
    return Epoch::GetCurrentLocalTime() + margin >= calendar.seasonEnd;
}

const std::string& PrivateGames::Me() const { return _players->Player().player_id(); }
const Acquaintance& PrivateGames::PersonOf(const std::string& playerId) const {
    static const Acquaintance kNobody;
    const auto found = _people.find(playerId);
    return found == _people.end() ? kNobody : found->second;
}

Task<bool> PrivateGames::Refresh() {
    co_await _inventory->RequestInventoryAndPoiCollection();
    std::vector<std::string> ids;
    for (const auto& status : _inventory->Held().All<PrivateGameStatusProto>())
        ids.push_back(status.private_game_id());
    const auto reply = co_await _api->GetPrivateGameDetails(ids);
    if (!reply.Success()) co_return false;
    _games.clear();
    for (const Game& game : reply->games()) _games.push_back(std::make_shared<Game>(game));
    co_await MeetPlayers();
    Fire(PrivateGamesChanged{});
    co_return true;
}

Task<> PrivateGames::MeetPlayers() {
    std::vector<std::string> ids;
    const auto meet = [&](const std::string& id) {
        if (!id.empty() && !_people.contains(id) && !std::ranges::count(ids, id)) ids.push_back(id);
    };
    for (const auto& game : _games) {
        meet(game->created_by());
        for (const auto& record : game->sorted_player_records()) meet(record.player_id());
    }
    if (ids.empty()) co_return;
    const auto reply = co_await _players->GetPlayerInfo(ids);
    if (!reply.Success()) co_return;
    for (const Core::ClientPlayerProto& player : reply->players())
        _people[player.player_id()] = AcquaintanceOf(player);
}

}  // namespace Orvex
