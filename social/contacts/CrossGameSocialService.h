#pragma once

#include "rpc/calls/Social.h"
#include "services/social/SocialService.h"
#include "social/contacts/NativeRequestService.h"

namespace Orvex {

// What invitations lead back to: the player's code, and a page.
struct Referral {
    std::string Code, Link;
};

// The social service and the phone's contacts. It compares addresses; names stay on the phone, but for that
// of somebody who gets a letter.
class CrossGameSocialService : public SocialService {
public:
    Task<AnswerTo<SocialAction::SYNC_CONTACT_LIST_V2>> SyncContactList(std::span<const ContactInfo> contacts);
    Task<AnswerTo<SocialAction::DISMISS_CONTACT_LIST_UPDATE_V2>> DismissNewPlayerContacts();
    // To play. A letter is sent by the service, a text message by the phone.
    Task<AnswerTo<SocialAction::REFER_CONTACT_LIST_FRIEND_V2>> InviteContact(const ContactInfo& contact,
                                                                             ContactMethod method,
                                                                             const std::string& address,
                                                                             const std::string& appStoreLink,
                                                                             const Referral& referral);
    // Somebody who plays, to be friends.
    Task<AnswerTo<SocialAction::SEND_CONTACT_LIST_FRIEND_INVITE_V2>> SendContactFriendInvite(
        const ContactInfo& contact);
    // That the player can be found by them now.
    Task<AnswerTo<SocialAction::NOTIFY_CONTACT_LIST_FRIENDS_V2>> NotifyContactListFriends(
        int64_t notifyTimestampMs);
    Task<Answer<bool>> HasContactsWithNewAccounts();
};

}  // namespace Orvex
