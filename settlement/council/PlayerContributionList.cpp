/*
 * Copies contribution records in the order given, then looks up the players behind them in one
 * request and fills the rows again.
 */
#include "settlement/council/PlayerContributionList.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

void PlayerContributionList::Take(const Records& records) {
    _contributions.clear();
    for (const auto& record : records)
        _contributions.push_back({.record = record, .index = _contributions.size()});
}

Task<> PlayerContributionList::Complete() {
    co_await LoadPlayers();
    Refresh();
}

Task<> PlayerContributionList::LoadPlayers() {
    std::vector<std::string> ids;
    // Someone who appears several times is asked for once: ids a, b, a go out as a, b.
    for (const PlayerContribution& one : _contributions)
        if (!std::ranges::count(ids, one.record.player_id())) ids.push_back(one.record.player_id());
    if (ids.empty()) co_return;
    const auto reply = co_await UntilAnswered(*this, [&] { return _playerApi->GetPlayerInfo(ids); });
    if (!reply.Success()) {
        Log::Error(Format("Cannot get player infos for {0} ids", ids.size()));
        Log::Error(Format("Logs: {0}", reply.Logs()));
        co_return;
    }
    std::map<std::string, std::shared_ptr<const Core::ClientPlayerProto>> players;
    for (const auto& player : reply->players())
        players[player.player_id()] = std::make_shared<Core::ClientPlayerProto>(player);
    for (PlayerContribution& one : _contributions) {
        // The lookup by [] yields null for an id the reply lacks, so such a contribution stays
        // without a player, and Populate drops it. Repeated ids share one message.
        one.player = players[one.record.player_id()];
        if (!one.player) Log::Error(Format("No proto for id for {0}", one.record.player_id()));
    }
}

}  // namespace Orvex
