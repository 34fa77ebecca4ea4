#pragma once

#include "rpc/calls/Social.h"
#include "services/social/SocialService.h"

namespace Corvane::Platform::Marketing {
class IPushMessaging;
}

namespace Orvex {

// Tells the social service where push messages reach the player. An empty token stands for this device's own.
class SocialPushNotificationApi : public GameSocialService {
public:
    Task<AnswerTo<SocialAction::REGISTER_PUSH_NOTIFICATION>> RegisterPushNotification(std::string pushToken);
    Task<AnswerTo<SocialAction::UNREGISTER_PUSH_NOTIFICATION>> UnregisterPushNotification(
        std::string pushToken);

private:
    template <auto Id>
    Task<AnswerTo<Id>> SendToken(std::string pushToken, bool unbatched = false);

    Inject<Corvane::Platform::Marketing::IPushMessaging> _pushMessaging{Need::Optional};
};

}  // namespace Orvex
