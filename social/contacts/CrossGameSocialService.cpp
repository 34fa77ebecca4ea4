/*
 * Puts the contact calls of the social service into one method per server action. Most only fill a
 * request and pass on the task of the reply, so result codes are left to callers such as
 * ContactSync and ContactInvites. HasContactsWithNewAccounts alone waits for its reply and reduces
 * it to a yes or no.
 */
#include "social/contacts/CrossGameSocialService.h"

#include "protocol/social/SocialV2.pb.h"

namespace Orvex {

using Corvane::Platform::Protos::SocialV2Enum;

Task<AnswerTo<SocialAction::SYNC_CONTACT_LIST_V2>> CrossGameSocialService::SyncContactList(
    std::span<const ContactInfo> contacts) {
    // This method isn't a coroutine, so what the callback refers to is only sure to exist until it
    // returns; the request has to be filled by then. The same goes for the other callbacks below.
    return Send<SocialAction::SYNC_CONTACT_LIST_V2>([&](auto& request) {
        for (const ContactInfo& contact : contacts) {
            auto& entry = *request.add_contact();
            // The server names this id in its answer, and ContactSync finds the contact again by
            // it.
            entry.set_contact_id(contact.ContactId);
            entry.mutable_email()->Add(contact.Emails.begin(), contact.Emails.end());
            entry.mutable_phone_number()->Add(contact.PhoneNumbers.begin(), contact.PhoneNumbers.end());
        }
    });
}

Task<AnswerTo<SocialAction::DISMISS_CONTACT_LIST_UPDATE_V2>>
CrossGameSocialService::DismissNewPlayerContacts() {
    return Send<SocialAction::DISMISS_CONTACT_LIST_UPDATE_V2>();
}

Task<AnswerTo<SocialAction::REFER_CONTACT_LIST_FRIEND_V2>> CrossGameSocialService::InviteContact(
    const ContactInfo& contact, ContactMethod method, const std::string& address,
    const std::string& appStoreLink, const Referral& referral) {
    return Send<SocialAction::REFER_CONTACT_LIST_FRIEND_V2>([&](auto& request) {
        request.set_contact_method(method == ContactMethod::Email ? SocialV2Enum::EMAIL : SocialV2Enum::SMS);
        // Only the one address the player settled on, unlike a friend request, which carries all
        // of them.
        request.set_contact_info(address);
        request.set_contact_id(contact.ContactId);
        request.set_receiver_name(contact.Name);
        request.set_app_store_link(appStoreLink);
        // Set even when the code or the link is empty.
        request.mutable_referral()->set_referral_code(referral.Code);
        request.mutable_referral()->set_referral_link(referral.Link);
    });
}

Task<AnswerTo<SocialAction::SEND_CONTACT_LIST_FRIEND_INVITE_V2>>
CrossGameSocialService::SendContactFriendInvite(const ContactInfo& contact) {
    return Send<SocialAction::SEND_CONTACT_LIST_FRIEND_INVITE_V2>([&](auto& request) {
        request.mutable_emails()->Add(contact.Emails.begin(), contact.Emails.end());
        request.mutable_phone_numbers()->Add(contact.PhoneNumbers.begin(), contact.PhoneNumbers.end());
    });
}

Task<AnswerTo<SocialAction::NOTIFY_CONTACT_LIST_FRIENDS_V2>> CrossGameSocialService::NotifyContactListFriends(
    int64_t notifyTimestampMs) {
    return Send<SocialAction::NOTIFY_CONTACT_LIST_FRIENDS_V2>(
        [&](auto& request) { request.set_notify_timestamp_ms(notifyTimestampMs); });
}

Task<Answer<bool>> CrossGameSocialService::HasContactsWithNewAccounts() {
    const auto reply = co_await Send<SocialAction::GET_CONTACT_LIST_INFO_V2>();
    // A failed call passes on its reason, so the caller can tell "no new accounts" from "not
    // known".
    if (!reply) co_return reply.Why();
    co_return reply->has_new_account_matching();
}

}  // namespace Orvex
