/*
 * Fetches the player's scores for one season and turns one entry into display text.
 */
#include "progression/rankings/SeasonPoints.h"

#include "engine/text/Format.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

// The season is taken by value, so the coroutine still owns it when ask runs again.
Task<std::string> SeasonPoints(PlayerApi& players, std::string season) {
    const auto ask = [&] { return players.GetPlayerScoreByType(season); };
    const auto reply = co_await UntilAnswered(players, ask);
    // A dash marks an unsuccessful reply; a reply without the entry gives 0.
    if (!reply.Success()) co_return "-";
    const auto found = reply->player_scores().find("VP_GAINED");
    co_return Engine::Format("{0:N0}", found == reply->player_scores().end() ? 0 : found->second);
}

}  // namespace Orvex
