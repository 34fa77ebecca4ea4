/*
 * Registers and unregisters a push token with the social service; both ways share one coroutine
 * that settles which token to send and fails before any request if there is none.
 */
#include "services/social/SocialPushNotificationApi.h"

#include "protocol/platform/Notifications.pb.h"
#include "telemetry/marketing/ClientLibraries.h"

namespace Orvex {

template <auto Id>
Task<AnswerTo<Id>> SocialPushNotificationApi::SendToken(std::string pushToken, bool unbatched) {
    // The library is optional, hence the check; a token given by the caller wins over the device's
    // own.
    if (pushToken.empty() && _pushMessaging) pushToken = co_await _pushMessaging->GetToken();
    if (pushToken.empty()) co_return Failure{"This device gets no push messages"};
    // Awaited here instead of returned, because the lambda refers to pushToken, which lives in
    // this coroutine's frame.
    auto answer = co_await Send<Id>(
        [&](auto& request) { request.mutable_gcm_token()->set_registration_id(pushToken); }, unbatched);
    co_return answer;
}

Task<AnswerTo<SocialAction::REGISTER_PUSH_NOTIFICATION>> SocialPushNotificationApi::RegisterPushNotification(
    std::string pushToken) {
    Log("Register Social Push Notifications");
    return SendToken<SocialAction::REGISTER_PUSH_NOTIFICATION>(std::move(pushToken));
}

Task<AnswerTo<SocialAction::UNREGISTER_PUSH_NOTIFICATION>>
SocialPushNotificationApi::UnregisterPushNotification(std::string pushToken) {
    Log("Unregister Social Push Notifications");
    constexpr bool kAtOnce = true;  // the player signs out
    return SendToken<SocialAction::UNREGISTER_PUSH_NOTIFICATION>(std::move(pushToken), kAtOnce);
}

}  // namespace Orvex
