/*
 * Fetches profiles from the social API and changes which game gives the player's name. Replies
 * pass through Read, which turns them into PlayerProfileDetails or the reason for the failure.
 * Friends' profiles that arrive are also kept in _known, from where CachedFriendProfile serves
 * them without asking again.
 */
#include "social/crossgame/PlayerProfileService.h"

#include "engine/core/Log.h"
#include "protocol/social/SocialV2.pb.h"
#include "services/Choices.h"
#include "services/social/SocialApi.h"

namespace Orvex {

static Answer<PlayerProfileDetails> Read(AnswerTo<SocialAction::GET_PROFILE_V2> answer) {
    const auto reply = Accepted(std::move(answer), "Failed to get profile with result: ");
    if (!reply) return reply.Why();
    return PlayerProfileDetails(*reply);
}

Task<Answer<PlayerProfileDetails>> PlayerProfileService::GetPlayerProfile() {
    co_return Read(co_await _social->GetMyProfile());
}
Task<Answer<PlayerProfileDetails>> PlayerProfileService::GetFriendProfile(std::string playerId) {
    auto profile = Read(co_await _social->GetFriendProfile(playerId));
    // A failed request leaves the earlier copy in place.
    if (profile) _known[playerId] = *profile;
    co_return profile;
}

Task<std::string> PlayerProfileService::UpdateAppKeyOfName(std::string appKey) {
    Corvane::Platform::Protos::UpdateProfileRequest::ProfileProto profile;
    profile.set_profile_name_app_key(appKey);
    // Carries its own copy of the profile, so it doesn't depend on the local one above.
    const auto send = [&social = *_social, profile] { return social.UpdateProfile(profile); };
    auto reply = co_await _choices->Send("name on the profile", send);
    if (reply.IsLost()) co_return "";  // a newer one counts
    const std::string failure = Accepted(std::move(reply), "Failed to update profile with result: ").Error();
    if (!failure.empty()) Log::Error(failure);
    // Empty when the change was accepted; otherwise the text that was just logged.
    co_return failure;
}

}  // namespace Orvex
