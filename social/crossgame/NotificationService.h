#pragma once

#include "rpc/calls/Social.h"
#include "services/social/SocialService.h"

namespace Orvex {

// The tokens of phones of the other kind, and what was read in the inbox that all games share. The rest is
// with SocialApi and SocialPushNotificationApi.
class NotificationService : public SocialService {
public:
    struct ApnToken {
        std::string RegistrationId, BundleIdentifier;
    };
    Task<AnswerTo<SocialAction::REGISTER_PUSH_NOTIFICATION>> RegisterPushNotificationApnToken(
        const ApnToken& token);
    Task<AnswerTo<SocialAction::UNREGISTER_PUSH_NOTIFICATION>> UnregisterPushNotificationApnToken(
        const ApnToken& token);
    // The player has seen these. Each has its id and when it was written, in milliseconds.
    Task<AnswerTo<SocialAction::UPDATE_NOTIFICATION>> MarkViewed(
        std::span<const std::pair<std::string, int64_t>> notifications);
};

}  // namespace Orvex
