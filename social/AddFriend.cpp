#include "social/AddFriend.h"

#include "engine/device/Device.h"
#include "protocol/social/Social.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/social/SocialApi.h"
#include "social/Friends.h"

namespace Orvex {

static const ShownBy<AddFriend> kRow{kAddFriend};

static constexpr size_t kCodeLength = 12;

static std::string Digits(std::string text) {
    std::erase_if(text, [](char letter) { return letter < '0' || letter > '9'; });
    return text;
}
static std::string InGroups(const std::string& code) {
    std::string text;
    for (size_t i = 0; i < code.size(); ++i) {
        if (i && i % 4 == 0) text += ' ';
        text += code[i];
    }
    return text;
}

void AddFriend::OnCreate() {
    OnTap(_backButton, &AddFriend::GoBack);
    OnTap(_newCodeButton, [this] { return ShowCode(true); });
    OnTap(_privacyButton, [this] { _device->OpenUrl(_gameMaster->FriendsPrivacyUrl()); });
    OnTap(_copyButton, [this] {
        _device->SetClipboard(Digits(_code->Text()));
        Say("Copied", false);
    });
    OnTap(_sendButton, [this] {
        const std::string copied = CodeToPaste();
        if (!copied.empty()) return _input->SetValue(InGroups(copied));
        if (Digits(_input->Value()).size() != kCodeLength) return Say("A code has twelve digits.", true);
        if (!_sending.Running()) _sending = Send();
    });
    _input->Changed.Add(*this, [this](const std::string& text) {
        OfferPaste();
        if (Digits(text).size() == kCodeLength && !_sending.Running()) _sending = Send();
    });
}

void AddFriend::OnOpen() {
    _result->Hide();
    OfferPaste();
    ShowCode(false);
}
void AddFriend::OnFocus(bool focused) {
    if (focused) OfferPaste();
}

// What has been copied, if it may be a code and the player has written nothing.
std::string AddFriend::CodeToPaste() const {
    std::string copied = _device->Clipboard();
    std::erase(copied, ' ');
    const bool isCode = copied.size() == kCodeLength && Digits(copied) == copied;
    return isCode && _input->Value().empty() && copied != Digits(_code->Text()) ? copied : "";
}
void AddFriend::OfferPaste() {
    _sendButton->SetTextKey(CodeToPaste().empty() ? "Ask to be friends" : "Paste");
}

Task<> AddFriend::ShowCode(bool makeNew) {
    const auto reply = co_await _social->GetNewFriendCode(makeNew);
    if (reply && reply->result() == reply->SUCCESS) _code->SetText(InGroups(reply->friend_code()));
}

Task<> AddFriend::Send() {
    using Found = Corvane::Platform::Protos::SearchPlayerOutProto;
    using Sent = Corvane::Platform::Protos::SendFriendInviteOutProto;
    const std::string code = Digits(_input->Value());
    const auto found = co_await _social->SearchPlayer(code);
    if (!found || found->result() != Found::SUCCESS)
        co_return Say(found && found->result() == Found::ERROR_PLAYER_NOT_FOUND
                          ? "There is no player with this code."
                          : "The player could not be found. Please try again.",
                      true);
    const auto sent = co_await _social->SendFriendInvite(code, found->player().player_id());
    if (sent && sent->result() == Sent::SUCCESS) {
        _input->SetValue("");
        co_await _all->Refresh();
        co_return GoBack();
    }
    static constexpr std::pair<Sent::Result, const char*> kErrors[] = {
        {Sent::ERROR_UNKNOWN, "The invitation could not be sent."},
        {Sent::ERROR_ALREADY_A_FRIEND, "You are friends already."},
        {Sent::ERROR_PLAYER_DOES_NOT_EXIST_DELETED, "This player does not exist any more."},
        {Sent::ERROR_PLAYER_INBOX_FULL, "The invitation could not be sent."},
        {Sent::ERROR_PLAYER_OUTBOX_FULL, "You have too many open invitations."},
        {Sent::ERROR_SENDER_HAS_MAX_FRIENDS, "You can't have more friends."},
        {Sent::ERROR_INVITE_ALREADY_SENT, "You have already invited this player."},
        {Sent::ERROR_CANNOT_SEND_INVITES_TO_YOURSELF, "You can't invite yourself."},
        {Sent::ERROR_INVITE_ALREADY_RECEIVED, "This player has already invited you."}};
    const char* text = "The invitation could not be delivered.";
    for (const auto& [result, why] : kErrors)
        if (sent && sent->result() == result) text = why;
    Say(text, true);
}

void AddFriend::Say(const char* text, bool isWrong) {
    _result->Show();
    _result->SetTextKey(text);
    _result->SetStyle(isWrong ? "small center lacks" : "small center");
}

}  // namespace Orvex
