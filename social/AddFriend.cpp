/*
 * Runs the screen where players copy or renew their friend code and invite others by theirs.
 * Opening it shows the stored code at once and replaces it when the reply comes; ChangeCode takes
 * the same path after a confirmation, asking for a new code. A code typed into the entry goes to
 * Send, which looks up its player, sends the invitation, and then shows a note or has the entry
 * refuse with a reason.
 */
#include "social/AddFriend.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "avatar/ProfileTextureGenerator.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/social/Social.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/social/SocialApi.h"
#include "social/Friends.h"

namespace Orvex {

static const ShownBy<AddFriend> kRow{kAddFriend};

static constexpr size_t kCodeLength = 12;

void AddFriend::OnCreate() {
    OnTap(_backButton, &AddFriend::GoBack);
    OnTap(_newCodeButton, &AddFriend::ChangeCode);
    OnTap(_privacyButton, [this] { _device->OpenUrl(_gameMaster->FriendsPrivacyUrl()); });
    OnTap(_copyButton, [this] {
        // The label holds the code as InGroups shaped it, hence DigitsOf before copying.
        _device->SetClipboard(DigitsOf(_code->Text()));
        _copyButton->SetTextKey("Copied");
    });
    // The last function reads the player's own code off the label when called, so a code renewed
    // meanwhile is the one it gives.
    _entry->SetUp(
        kCodeLength, "Ask to be friends", [this](std::string code) { return Send(std::move(code)); },
        [this] { return DigitsOf(_code->Text()); });
    _portraits = Host().Create<ProfileTextureGenerator>();
    _sentNote->Hide();
}

void AddFriend::OnOpen() {
    ShowOwner();
    // Not awaited, so the screen opens without waiting for the reply.
    ShowCode(false);
    _tolka->TolkaToggle(true);
}

void AddFriend::ShowOwner() {
    _portraits->SetProfileImage(*_portrait, _inventoryManager->Avatar(), _playerApi->PlayerFaction());
    _level->SetText(std::to_string(_inventory->Held().Get<Inventory::PlayerStatsProto>().level()));
    _owner->SetText(_texts->Format("{0}’s Explorer Code", _playerApi->Player().nickname()));
}

Task<> AddFriend::ShowCode(bool makeNew) {
    constexpr const char* kCode = "FriendCode";
    _code->SetText(InGroups(_settings->GetString(kCode)));
    // Takes back the "Copied" left by an earlier tap, which wouldn't be true of a new code.
    _copyButton->SetTextKey("Copy");
    const auto ask = [&] { return _social->GetNewFriendCode(makeNew); };
    auto reply = co_await UntilAnswered(*this, ask);
    // An answer that refuses leads to one more try that forces a new code. No answer at all goes
    // straight to the error, and the stored code stays on the label.
    if (!makeNew && reply && reply->result() != reply->SUCCESS) {
        Log::Warning("Failed to get friend code! Retrying [Force]");
        reply = co_await _social->GetNewFriendCode(true);
    }
    if (!reply || reply->result() != reply->SUCCESS) co_return Log::Error("Failed to get friend code!");
    _settings->SetString(kCode, reply->friend_code());
    _code->SetText(InGroups(reply->friend_code()));
}

Task<> AddFriend::ChangeCode() {
    const bool isSure = co_await Confirm(*this, "Change your code?",
                                         "Nobody finds you by the old one any more.", "Change", "Cancel");
    if (isSure) co_await ShowCode(true);
}

Task<> AddFriend::Send(std::string code) {
    using Found = Corvane::Platform::Protos::SearchPlayerOutProto;
    using Sent = Corvane::Platform::Protos::SendFriendInviteOutProto;
    const auto found = co_await _social->SearchPlayer(code);
    const int search = found ? int(found->result()) : 0;
    if (search != Found::SUCCESS)
        co_return _entry->Refuse(_texts->GetTextByKey(
            search == Found::ERROR_PLAYER_NOT_FOUND ? "There is no player with this code."
            : search == Found::ERROR_UNKNOWN        ? "Something went wrong. Please try again."
                                                    : "The player could not be found. Please try again."));
    // Refers into found, which the coroutine keeps until it ends, so the id holds across the waits
    // below.
    const std::string& id = found->player().player_id();
    const auto sent = co_await _social->SendFriendInvite(code, id);
    // Without an answer the invitation may still have arrived. The list is fetched anew, and
    // awaited, so that HasAsked can tell.
    if (!sent) co_await _all->Refresh();
    if (sent ? sent->result() == Sent::SUCCESS : _all->HasAsked(id)) {
        _entry->Clear();
        _sentNote->SetText(_texts->Format("{0} has your invitation!", AcquaintanceOf(found->player()).name));
        _sentNote->Show();
        // The timer of an earlier note would otherwise hide this one before its 1.75 seconds are
        // over.
        _hidingNote.Kill();
        _hidingNote = DelayedCall(*this, 1.75f, [this] { _sentNote->Hide(); });
        _all->Refresh();
        co_return;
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
    // Stands if there was no answer or if its result isn't in the table.
    const char* text = "The invitation could not be delivered.";
    for (const auto& [result, why] : kErrors)
        if (sent && sent->result() == result) text = why;
    _entry->Refuse(_texts->GetTextByKey(text));
}

}  // namespace Orvex
