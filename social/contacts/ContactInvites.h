#pragma once

#include "social/contacts/ContactSync.h"
#include "social/contacts/CrossGameSocialService.h"

namespace Orvex {

class AppInfoList;
class SocialTexts;

// Invites people from the phone's address book, each in the way that reaches them. The questions belong to
// whoever asks for them.
class ContactInvites : public Service {
public:
    // What somebody reads who is asked to play.
    std::string BuildContactInviteMessage(const ContactInfo& contact, ContactMethod selectedMethod,
                                          const std::string& senderName, const Referral& referral) const;

    // These are true once the invitation is on its way for sure.
    Task<bool> SendContactFriendInvite(Scoped& asker, InvitableContact contact);
    Task<bool> SendGameInvite(Scoped& asker, InvitableContact contact, std::string senderName,
                              Referral referral);

private:
    Task<bool> SendEmail(Scoped& asker, InvitableContact contact, std::string address, std::string senderName,
                         Referral referral);
    Task<bool> SendSms(Scoped& asker, InvitableContact contact, std::string number, std::string senderName,
                       Referral referral);
    // Ends with the text of an error, or with nothing.
    Task<std::string> Refer(ContactInfo contact, ContactMethod method, std::string address,
                            Referral referral);

    Inject<AppInfoList> _apps;
    Inject<CrossGameSocialService> _social;
    Inject<NativeRequestService> _phone;
    Inject<SocialTexts> _texts;
};

}  // namespace Orvex
