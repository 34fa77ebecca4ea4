/*
 * Sends the requests around private games: setting one up, inviting, joining, leaving, reading
 * details and collecting the reward. Each method fills in one request and returns its response,
 * with no state kept in between. Creating a game and joining by code also pass kToldOnScreen,
 * because the screens for these show a refusal themselves; the other calls go out with the default
 * handling of errors.
 */
#include "services/social/PrivateGameApi.h"

#include "protocol/quests/EventRpc.pb.h"

namespace Orvex {

// Whoever sets up or joins a game reads there why it doesn't work.
static constexpr ProcessActionParams kToldOnScreen{.IgnoreErrorMessage = kAnyRefusal};

ResponseTo<Method::CREATE_PRIVATE_GAME> PrivateGameApi::CreatePrivateGame(
    std::span<const std::string> playerIds, const std::string& name, int64_t startTime, int64_t endTime,
    int32_t maxPlayers) {
    // The times go out as they come, in seconds; neither their order nor maxPlayers is checked
    // here.
    const auto fill = [&](auto& request) {
        request.mutable_player_ids()->Add(playerIds.begin(), playerIds.end());
        request.set_name(name);
        request.set_start_time(startTime);
        request.set_end_time(endTime);
        request.set_max_players(maxPlayers);
    };
    return Call<Method::CREATE_PRIVATE_GAME>(fill, kToldOnScreen);
}

// Adds players to a game that exists already, so it needs the game's id and not the code that
// players type in.
ResponseTo<Method::INVITE_TO_PRIVATE_GAME> PrivateGameApi::InviteToPrivateGame(
    const std::string& id, std::span<const std::string> playerIds) {
    return Call<Method::INVITE_TO_PRIVATE_GAME>([&](auto& request) {
        request.set_private_game_id(id);
        request.mutable_player_ids()->Add(playerIds.begin(), playerIds.end());
    });
}

ResponseTo<Method::JOIN_PRIVATE_GAME> PrivateGameApi::JoinPrivateGameViaCode(const std::string& code) {
    const auto fill = [&](auto& request) {
        request.set_private_game_code(code);
        // Joining is sent as an accepted invitation, by code just as by id.
        request.set_status(Event::ACCEPTED);
    };
    return Call<Method::JOIN_PRIVATE_GAME>(fill, kToldOnScreen);
}

// The same server method as with a code, but the game is named by its id and refusals get the
// default handling.
ResponseTo<Method::JOIN_PRIVATE_GAME> PrivateGameApi::JoinPrivateGameViaId(const std::string& id) {
    return Call<Method::JOIN_PRIVATE_GAME>([&](auto& request) {
        request.set_private_game_id(id);
        request.set_status(Event::ACCEPTED);
    });
}

ResponseTo<Method::LEAVE_PRIVATE_GAME> PrivateGameApi::LeavePrivateGame(const std::string& id) {
    return Call<Method::LEAVE_PRIVATE_GAME>([&](auto& request) { request.set_private_game_id(id); });
}

ResponseTo<Method::GET_PRIVATE_GAME_DETAILS> PrivateGameApi::GetPrivateGameDetails(
    std::span<const std::string> ids) {
    // All ids travel in one request, so several games cost a single call.
    return Call<Method::GET_PRIVATE_GAME_DETAILS>(
        [&](auto& request) { request.mutable_private_game_ids()->Add(ids.begin(), ids.end()); });
}

ResponseTo<Method::COLLECT_PRIVATE_GAME_REWARD> PrivateGameApi::CollectPrivateGameReward(
    const std::string& id) {
    return Call<Method::COLLECT_PRIVATE_GAME_REWARD>([&](auto& request) { request.set_private_game_id(id); });
}

}  // namespace Orvex
