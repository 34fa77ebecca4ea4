/*
 * Sends friend requests and invitations to play to people from the address book. SendGameInvite
 * settles on an address and a method, then leaves the rest to SendEmail or SendSms; both report to
 * the server through Refer, and both take their wording from BuildContactInviteMessage. Friend
 * requests and emails go out from inside a SubmitDialog, whose send callback answers with the text
 * of an error, or with an empty string when there is none to show.
 */
#include "social/contacts/ContactInvites.h"

#include "app/screens/UiGenericConfirmation.h"
#include "engine/core/Log.h"
#include "protocol/social/SocialV2.pb.h"
#include "social/contacts/SelectContactMethod.h"
#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/SocialTexts.h"
#include "social/crossgame/SubmitDialog.h"

namespace Orvex {

using InviteReply = Corvane::Platform::Protos::SendContactListFriendInviteResponse;

std::string ContactInvites::BuildContactInviteMessage(const ContactInfo& contact,
                                                      ContactMethod selectedMethod,
                                                      const std::string& senderName,
                                                      const Referral& referral) const {
    // Each text exists once per method under the same ending: "preview_greeting" becomes
    // "email_contact_invite_preview_greeting" or "sms_contact_invite_preview_greeting". A new part
    // of the message needs both.
    const std::string kind =
        selectedMethod == ContactMethod::Email ? "email_contact_invite_" : "sms_contact_invite_";
    const AppInfo& here = _apps->ThisGame();
    std::string text = _texts->Format(kind + "preview_greeting", contact.Name) + "\n\n" +
                       _texts->Format(kind + "preview_body", senderName, _texts->Text(here.GameTitleKey)) +
                       "\n\n";
    // The sentence about the code shares a paragraph with the link, hence the space instead of a
    // line break. Without a code the paragraph starts with the link.
    if (!referral.Code.empty()) text += _texts->Format(kind + "referral_text", referral.Code) + " ";
    return text +
           _texts->Format(kind + "referral_link",
                          referral.Link.empty() ? here.GetApplicationUrl() : referral.Link) +
           "\n\n" + _texts->Text(kind + "referral_conclusion");
}

// --- To be friends

Task<bool> ContactInvites::SendContactFriendInvite(Scoped& asker, InvitableContact contact) {
    // Refusals that are explained inside the dialog. The limits on friends aren't here, as they
    // get a message of their own afterwards.
    static constexpr std::tuple<int, const char*> kErrors[] = {
        {InviteReply::ERROR_PLAYER_OUTBOX_FULL, "sender_outbox_full_error_message"},
        {InviteReply::ERROR_PLAYER_INBOX_FULL, "contact_inbox_full_error_message"}};
    constexpr int kMostFriends = 200;
    // The callback writes this and the code after the dialog reads it, since the dialog itself
    // only hands back whether something was sent. It and the contact are captured by reference,
    // which holds because both live in this coroutine until the dialog has ended.
    int result = InviteReply::UNSET;
    SubmitDialog::Question question{.title = _texts->Format("send_contact_friend_invite_title", contact.Name),
                                    .yes = "cross_game_social_generic_send",
                                    .no = "cross_game_social_generic_cancel"};
    question.send = [this, &contact, &result](std::string) -> Task<std::string> {
        const auto reply = co_await _social->SendContactFriendInvite(contact);
        // A call that failed counts as UNSET, which matches no row of the table and so ends in the
        // generic text.
        result = reply ? reply->result() : InviteReply::UNSET;
        // A full list of friends also answers with no error, so the dialog ends as it does after a
        // success. The difference survives in result.
        if (result == InviteReply::SUCCESS || result == InviteReply::ERROR_SENDER_HAS_MAX_FRIENDS ||
            result == InviteReply::ERROR_RECEIVER_HAS_MAX_FRIENDS)
            co_return "";
        for (const auto& [refusal, text] : kErrors)
            if (refusal == result) co_return _texts->Text(text);
        co_return _texts->Text("generic_contact_invite_error_message");
    };
    const auto sent = co_await Ask<SubmitDialog>(asker, std::move(question));
    // Leaving the dialog without sending gives false, a success gives true. What goes on from here
    // is taken for a limit: the sender's picks "self_over_friend_limit_title", the other one
    // "contact_over_friend_limit_title".
    if (!sent || result == InviteReply::SUCCESS) co_return sent.has_value();
    const std::string whose = result == InviteReply::ERROR_SENDER_HAS_MAX_FRIENDS ? "self" : "contact";
    GenericConfirmationSignal message{
        .TitleText = _texts->Format(whose + "_over_friend_limit_title", kMostFriends, kMostFriends),
        .DescriptionText = _texts->Text(whose + "_over_friend_limit_message"),
        .PrimaryButtonText = _texts->Text("cross_game_social_generic_ok")};
    co_await Ask<UiGenericConfirmation>(asker, std::move(message));
    co_return false;
}

// --- To play

Task<bool> ContactInvites::SendGameInvite(Scoped& asker, InvitableContact contact, std::string senderName,
                                          Referral referral) {
    // Each choice pairs an address with its method. With none there is nothing to ask and the
    // answer is false; a single one is used without a question; only two or more bring up the
    // dialog.
    auto choices = SelectContactMethod::ChoicesOf(contact);
    if (choices.empty()) co_return false;
    auto chosen = choices.front();
    if (choices.size() > 1) {
        ContactInfo about = contact;
        const auto answer = co_await Ask<SelectContactMethod>(asker, std::move(about));
        if (!answer) co_return false;
        chosen = *answer;
    }
    auto sending = chosen.second == ContactMethod::Email
                       ? SendEmail(asker, contact, chosen.first, senderName, referral)
                       : SendSms(asker, contact, chosen.first, senderName, referral);
    const bool isSent = co_await sending;
    co_return isSent;
}

Task<std::string> ContactInvites::Refer(ContactInfo contact, ContactMethod method, std::string address,
                                        Referral referral) {
    const auto reply = co_await _social->InviteContact(contact, method, address,
                                                       _apps->ThisGame().GetApplicationUrl(), referral);
    if (reply && reply->result() == reply->SUCCESS) co_return "";
    // Only a refused name gets its own text. A call that failed and every other refusal share the
    // generic one.
    const bool isImproper = reply && reply->result() == reply->ERROR_INAPPROPRIATE_RECEIVER_NAME;
    co_return _texts->Text(isImproper ? "inappropriate_receiver_name_error_message"
                                      : "generic_contact_invite_error_message");
}

Task<bool> ContactInvites::SendEmail(Scoped& asker, InvitableContact contact, std::string address,
                                     std::string senderName, Referral referral) {
    SubmitDialog::Question question{
        .title = _texts->Format("send_email_invite_title", contact.Name),
        .description = _texts->Format("send_email_invite_description", contact.Name),
        .body = BuildContactInviteMessage(contact, ContactMethod::Email, senderName, referral),
        .yes = "cross_game_social_generic_send",
        .no = "cross_game_social_generic_cancel"};
    // The lambda only starts Refer and isn't a coroutine itself. Refer takes its arguments by
    // value, so its task doesn't depend on the captured references.
    question.send = [this, &contact, &address, &referral](std::string) {
        return Refer(contact, ContactMethod::Email, address, referral);
    };
    const auto sent = co_await Ask<SubmitDialog>(asker, std::move(question));
    co_return sent.has_value();
}

// The phone shows the text before it sends it; what became of it nobody knows.
Task<bool> ContactInvites::SendSms(Scoped& asker, InvitableContact contact, std::string number,
                                   std::string senderName, Referral referral) {
    constexpr int kFramesToWaitForSms = 5;
    // The server hears of it first, so a refusal, for instance of the name, keeps the text message
    // from being handed to the phone.
    const std::string error = co_await Refer(contact, ContactMethod::Sms, number, referral);
    if (!error.empty()) {
        GenericConfirmationSignal message{.DescriptionText = error,
                                          .PrimaryButtonText = _texts->Text("cross_game_social_generic_ok")};
        co_await Ask<UiGenericConfirmation>(asker, std::move(message));
        co_return false;
    }
    _phone->SendSms(number, BuildContactInviteMessage(contact, ContactMethod::Sms, senderName, referral));
    // The asker gets its answer five frames after the handover, not at once.
    for (int i = 0; i < kFramesToWaitForSms; ++i) co_await EndOfFrame();
    // The same value as after an error, so a caller can't read false as a failure.
    co_return false;
}

}  // namespace Orvex
