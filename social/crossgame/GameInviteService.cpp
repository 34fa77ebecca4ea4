/*
 * Fetches the invitations that friends sent and reports back which were seen or read, turning
 * server replies into plain values or failure texts.
 */
#include "social/crossgame/GameInviteService.h"

#include "protocol/social/SocialV2.pb.h"
#include "services/social/SocialApi.h"

namespace Orvex {

using Corvane::Platform::Protos::UpdateIncomingGameInviteRequest_NewStatus;

Task<Answer<std::vector<GameInvite>>> GameInviteService::GetGameInvites() {
    std::vector<GameInvite> invites;
    auto answer = co_await _social->GetIncomingGameInvites();
    // A disabled feature gives an empty list, not a failure, so a profile can still load.
    if (answer && answer->result() == answer->ERROR_FEATURE_DISABLED) co_return invites;
    const auto reply = Accepted(std::move(answer), "Get Incoming Invites failed with result ");
    if (!reply) co_return reply.Why();
    for (const auto& invite : reply->invites()) {
        // The names are copied, so the invitations don't depend on the reply.
        const auto& names = invite.friend_profile_names();
        invites.push_back({invite.app_key(), {names.begin(), names.end()}, invite.status() == invite.SEEN});
    }
    co_return invites;
}

Task<std::string> GameInviteService::UpdateGameInvite(std::string appKey,
                                                      UpdateIncomingGameInviteRequest_NewStatus status) {
    // The zero status is turned away here, before the server is asked.
    if (!status) co_return "Update game invite has invalid status.";
    auto reply = co_await _social->UpdateIncomingGameInvite(appKey, status);
    co_return Accepted(std::move(reply), "Failed to update game invite. ").Error();
}

}  // namespace Orvex
