/*
 * Declares the calls for private games, each of which is one request to the game server. A game is
 * named by its id throughout, except when somebody joins with a code.
 */
#pragma once

#include <span>

#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// Games that a player sets up for friends. Times are in seconds.
class PrivateGameApi : public BasePlatformApi {
public:
    // Both times are points in time, not a duration.
    ResponseTo<Method::CREATE_PRIVATE_GAME> CreatePrivateGame(std::span<const std::string> playerIds,
                                                              const std::string& name, int64_t startTime,
                                                              int64_t endTime, int32_t maxPlayers);
    ResponseTo<Method::INVITE_TO_PRIVATE_GAME> InviteToPrivateGame(const std::string& id,
                                                                   std::span<const std::string> playerIds);
    // For a code that was typed in; the caller has to show a refusal, as the general error message
    // is held back.
    ResponseTo<Method::JOIN_PRIVATE_GAME> JoinPrivateGameViaCode(const std::string& code);
    ResponseTo<Method::JOIN_PRIVATE_GAME> JoinPrivateGameViaId(const std::string& id);
    ResponseTo<Method::LEAVE_PRIVATE_GAME> LeavePrivateGame(const std::string& id);
    ResponseTo<Method::GET_PRIVATE_GAME_DETAILS> GetPrivateGameDetails(std::span<const std::string> ids);
    ResponseTo<Method::COLLECT_PRIVATE_GAME_REWARD> CollectPrivateGameReward(const std::string& id);
};

}  // namespace Orvex
