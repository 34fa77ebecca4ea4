/*
 * Carries out friend actions through SocialApi and boils each reply down to data or a failure
 * text, where an empty text means success. Changes to the friendship itself, a new nickname or a
 * removal, also refresh Friends. Sending an invite takes two steps: TrySendGameInvite makes the
 * request, and after a failure SendGameInvite looks in GetFriendStatus to see whether the invite
 * is listed after all.
 */
#include "social/crossgame/CorvaneFriendService.h"

#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/UntilAnswered.h"
#include "services/Choices.h"
#include "services/social/SocialApi.h"
#include "social/Friends.h"

namespace Orvex {

using Corvane::Platform::Protos::InviteGameResponse;
using Corvane::Platform::Protos::SocialV2Enum;

Task<Answer<FriendStatusDetails>> CorvaneFriendService::GetFriendStatus(std::string friendId) {
    const std::vector<std::string> ids{friendId};
    auto answer = co_await _social->GetFriendDetailsForCrossGameFriendList(ids);
    // A disabled feature counts as success with an empty status, so callers see an offline friend
    // without invites. It has to be checked before the answer is moved into Accepted.
    if (answer && answer->result() == answer->ERROR_FEATURE_DISABLED) co_return FriendStatusDetails();
    const auto reply = Accepted(std::move(answer), "Failed to get friend details with result: ");
    if (!reply) co_return reply.Why();
    // One id was asked for, so zero or two details can't be matched to it.
    if (reply->friend_details_size() != 1) co_return Failure{"Mismatched number of details returned."};
    const auto& details = reply->friend_details(0);
    FriendStatusDetails status;
    status.IsOnline = details.player_status().online_status() == SocialV2Enum::STATUS_ONLINE;
    status.LastAppPlayed = details.player_status().last_played_app_key();
    status.Here = AcquaintanceOf(details.calling_game_data().player());
    for (const auto& invite : details.outgoing_game_invite_status())
        status.SentInvites.push_back(invite.app_key());
    const auto& dismissed = details.dismissed_outgoing_game_invite_app_keys();
    status.DismissedSendInvites.assign(dismissed.begin(), dismissed.end());
    co_return status;
}

Task<std::string> CorvaneFriendService::SetFriendNickname(std::string friendId, std::string nickname) {
    // The id and nickname are copied into the lambda, so it doesn't depend on this coroutine's own
    // strings when Send calls it.
    const auto send = [&social = *_social, friendId, nickname] {
        return social.SetFriendNickname(friendId, nickname);
    };
    auto reply = co_await _choices->Send("nickname of " + friendId, send);
    const std::string failure = Accepted(std::move(reply), "Failed to set ID with result: ").Error();
    // Not awaited: the caller gets its result while the friends are still being refreshed.
    // RemoveFriend does wait.
    if (failure.empty()) _friends->Refresh();
    co_return failure;
}

Task<std::string> CorvaneFriendService::RemoveFriend(std::string friendId) {
    auto reply = co_await _social->RemoveFriend(friendId);
    const std::string failure = Accepted(std::move(reply), "Failed remove friend with result: ").Error();
    if (failure.empty()) co_await _friends->Refresh();
    co_return failure;
}

// An answer may have got lost, now or at an earlier try: what the service lists has been sent.
Task<std::string> CorvaneFriendService::SendGameInvite(std::string appKey, std::string friendId) {
    const std::string failure = co_await TrySendGameInvite(appKey, friendId);
    if (failure.empty()) co_return "";
    // If the status can't be had either, the first failure is what the caller gets.
    const auto status = co_await UntilAnswered(*this, [&] { return GetFriendStatus(friendId); });
    const bool isSent = status && std::ranges::count(status->SentInvites, appKey) > 0;
    co_return isSent ? "" : failure;
}

Task<std::string> CorvaneFriendService::TrySendGameInvite(std::string appKey, std::string friendId) {
    const auto reply = co_await _social->SendGameInvite(appKey, friendId);
    if (!reply) co_return reply.Error();
    // Every status but SUCCESS gives a text, since an empty one would tell SendGameInvite that the
    // invite went out. A status that isn't listed here falls to the default and counts as a
    // failure too.
    switch (reply->status()) {
        case InviteGameResponse::SUCCESS:
            co_return "";
        case InviteGameResponse::ERROR_UNKNOWN:
            co_return "The invite failed to send with an unknown error";
        case InviteGameResponse::ERROR_NOT_FRIEND:
            co_return "The caller does not have access to the user with the friend id";
        case InviteGameResponse::ERROR_EXCEED_LIMIT:
            co_return "The caller cannot send multiple invitations at a time";
        case InviteGameResponse::ERROR_ALREADY_SIGNED_UP:
            co_return "The friend already plays the calling game";
        case InviteGameResponse::ERROR_EMAIL_FAILED:
            co_return "We could not send a push, so we attempted an email and failed";
        default:
            co_return "Send invite response not recognized";
    }
}

Task<std::string> CorvaneFriendService::DismissSendInvites(std::vector<std::string> inviteAppKeys,
                                                           std::string friendId) {
    auto reply = co_await _social->DismissSendInvites(inviteAppKeys, friendId);
    co_return Accepted(std::move(reply), "Failed to dismiss outgoing invites with: ").Error();
}

}  // namespace Orvex
