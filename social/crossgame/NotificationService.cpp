/*
 * Sends three kinds of notification requests through the Send of SocialService: adding a phone's
 * token, removing it, and marking inbox entries as viewed. Each method hands Send a function that
 * fills in the request and returns the resulting task as it is.
 */
#include "social/crossgame/NotificationService.h"

#include "protocol/platform/Notifications.pb.h"

namespace Orvex {

// Generic, because registering and unregistering have different request types with the same token
// field. The token is held by reference, so it must live until the request has been filled.
static auto Named(const NotificationService::ApnToken& token) {
    return [&token](auto& request) {
        request.mutable_apn_token()->set_registration_id(token.RegistrationId);
        request.mutable_apn_token()->set_bundle_identifier(token.BundleIdentifier);
    };
}

Task<AnswerTo<SocialAction::REGISTER_PUSH_NOTIFICATION>>
NotificationService::RegisterPushNotificationApnToken(const ApnToken& token) {
    return Send<SocialAction::REGISTER_PUSH_NOTIFICATION>(Named(token));
}
Task<AnswerTo<SocialAction::UNREGISTER_PUSH_NOTIFICATION>>
NotificationService::UnregisterPushNotificationApnToken(const ApnToken& token) {
    return Send<SocialAction::UNREGISTER_PUSH_NOTIFICATION>(Named(token));
}

Task<AnswerTo<SocialAction::UPDATE_NOTIFICATION>> NotificationService::MarkViewed(
    std::span<const std::pair<std::string, int64_t>> notifications) {
    return Send<SocialAction::UPDATE_NOTIFICATION>([&](auto& request) {
        // Ids and times go into two parallel lists: the time at a given position belongs to the id
        // at that position, so both must be added in the same step.
        for (const auto& [id, created] : notifications) {
            request.add_notification_ids(id);
            request.add_create_timestamp_ms(created);
        }
        request.set_state(Corvane::Platform::Protos::VIEWED);
    });
}

}  // namespace Orvex
