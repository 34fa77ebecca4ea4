/*
 * Keeps a local copy of the player's private games and of the people in them, and derives phases,
 * limits and texts from it. Refresh fills the copy: the inventory gives the ids, the server the
 * details, and MeetPlayers the people not known yet. Make, in the header, notes the played games,
 * sends its request, refreshes and then compares, so the order of these steps decides what Entered
 * reports.
 */
#include "social/games/PrivateGames.h"

#include "app/localization/LocalizationManager.h"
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

std::shared_ptr<const PrivateGames::Game> PrivateGames::Find(std::string_view id) const {
    const auto found = std::ranges::find(_games, id, [](const auto& game) { return game->id(); });
    return found == _games.end() ? nullptr : *found;
}

GamePhase PrivateGames::PhaseOf(const Game& game) const {
    // The invitation is read from the inventory, not from the game. Without a status for this id
    // the player counts as not invited. The clock is read anew at every call, so two calls may
    // give different phases.
    const auto* status = _inventory->Held().Find<PrivateGameStatusProto>(game.id());
    return Orvex::PhaseOf(game, status && status->status() == Event::INVITED, Epoch::CurrentLong());
}
bool PrivateGames::IsUnclaimed(const Game& game) const {
    const int place = PlaceOf(game, Me());
    // A negative place means that the player has no record here. It is tested first because the
    // last condition uses it as an index.
    return place >= 0 && PhaseOf(game) == GamePhase::Ended &&
           !game.sorted_player_records(place).reward_claimed();
}
std::vector<std::string> PrivateGames::Played() const {
    std::vector<std::string> ids;
    for (const auto& game : _games)
        if (const GamePhase phase = PhaseOf(*game);
            phase == GamePhase::Pending || phase == GamePhase::Running)
            ids.push_back(game->id());
    return ids;
}
void PrivateGames::NoteEntered(const std::vector<std::string>& before) {
    // Cleared first, so that a deal which brought the player into nothing leaves it empty. With a
    // and b before and a, b and c now, it becomes c; of several new ones the last in the list
    // wins.
    _entered.clear();
    for (const std::string& id : Played())
        if (!std::ranges::count(before, id)) _entered = id;
}

int PrivateGames::Gold() const { return _inventory->Balances().gold(); }

GameCalendar PrivateGames::Calendar() const {
    // The end of the season is turned into local time because IsOutOfSeason compares it with the
    // local clock.
    return {.minDays = _gameMaster->PrivateGameMinDays(),
            .maxDays = _gameMaster->PrivateGameMaxDays(),
            .daysBeforeSeasonEnd = _gameMaster->PrivateGameMaxDayThreshold(),
            .seasonEnd = Epoch::FromEpochTime(_seasons->Current().end_time()).ToLocal()};
}
bool PrivateGames::IsOutOfSeason() const {
    const GameCalendar calendar = Calendar();
    // With 2 days kept free before the end and games of at least 3 days, the margin is 2 + 3 + 1 =
    // 6 days. Exactly 6 days before the end already counts as too late.
    const auto margin = std::chrono::days(calendar.daysBeforeSeasonEnd + calendar.minDays + 1);
    return Epoch::GetCurrentLocalTime() + margin >= calendar.seasonEnd;
}

std::string PrivateGames::MomentText(int64_t seconds) const {
    const DateTime moment = Epoch::FromEpochTime(seconds).ToLocal();
    // The date pattern is itself a text key, so a translation can reorder day and month; the
    // pattern for the time is used as it stands.
    return FormatValue(moment, _texts->GetTextByKey("d MMM yyyy")) + ", " + FormatValue(moment, "t");
}

std::string PrivateGames::PointsText(const Event::PrivateGamePlayerRecordProto& record) const {
    return record.score() == 1 ? _texts->GetTextByKey("1 point")
                               : _texts->Format("{0} points", record.score());
}

const std::string& PrivateGames::Me() const { return _playerApi->Player().player_id(); }
const Acquaintance& PrivateGames::PersonOf(const std::string& playerId) const {
    // Static, since a reference to it is returned. Looking up with find adds no empty entry, which
    // MeetPlayers would take for a person already known.
    static const Acquaintance kNobody;
    const auto found = _people.find(playerId);
    return found == _people.end() ? kNobody : found->second;
}

Task<bool> PrivateGames::Refresh() {
    // Comes first because the ids below are read from the inventory that it updates.
    co_await _inventory->RequestInventoryAndPoiCollection();
    std::vector<std::string> ids;
    for (const auto& status : _inventory->Held().All<PrivateGameStatusProto>())
        ids.push_back(status.private_game_id());
    const auto reply = co_await _api->GetPrivateGameDetails(ids);
    // Has to be read before the list is cleared.
    const bool knewSome = !_games.empty();
    if (reply.Success()) {
        _games.clear();
        for (const Game& game : reply->games()) _games.push_back(std::make_shared<Game>(game));
        // Awaited before the event is fired, so that listeners already find the names of new
        // players, if the server gave them.
        co_await MeetPlayers();
    } else {
        // Without details, games that have left the inventory still go, and the others stay as
        // they were last known.
        std::erase_if(_games, [&](const auto& game) { return !std::ranges::count(ids, game->id()); });
    }
    // After a failure with no games known before, nothing can have changed and no event is fired.
    if (reply.Success() || knewSome) Fire(PrivateGamesChanged{});
    co_return reply.Success();
}

Task<> PrivateGames::MeetPlayers() {
    std::vector<std::string> ids;
    const auto meet = [&](const std::string& id) {
        // Asks for a person once, even if they created one game and play in three. Known people
        // aren't asked for again, so a later change of their name doesn't arrive here.
        if (!id.empty() && !_people.contains(id) && !std::ranges::count(ids, id)) ids.push_back(id);
    };
    for (const auto& game : _games) {
        meet(game->created_by());
        for (const auto& record : game->sorted_player_records()) meet(record.player_id());
    }
    if (ids.empty()) co_return;
    const auto reply = co_await _playerApi->GetPlayerInfo(ids);
    // They stay unknown, and the next successful Refresh asks again.
    if (!reply.Success()) co_return;
    for (const Core::ClientPlayerProto& player : reply->players())
        _people[player.player_id()] = AcquaintanceOf(player);
}

}  // namespace Orvex
