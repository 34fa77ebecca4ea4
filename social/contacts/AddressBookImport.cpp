/*
 * Lets the player invite people from the address book. Run sets up the search, starts Load and
 * waits until the player closes the dialog or Load sets _isLeft. Load fills _all with the sorted
 * contacts, FilterContacts picks those that match into _shown and draws them, and Invite sends an
 * invitation and takes the contact off the list. HasFullName stands before invitations to people
 * who don't play this game, and asks only while _fullName is empty.
 */
#include "social/contacts/AddressBookImport.h"

#include "app/screens/UiGenericConfirmation.h"
#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "social/contacts/SelectContactMethod.h"
#include "social/crossgame/AccountSettingsService.h"
#include "social/crossgame/AppInfoList.h"
#include "social/crossgame/FullNameInput.h"
#include "social/crossgame/SocialRow.h"
#include "social/crossgame/SocialTexts.h"
#include "social/crossgame/SubmitDialog.h"

namespace Orvex {

static std::string NameOf(const ContactInfo& contact) {
    // Trimmed last, because taking out an emoji can leave a space at either end.
    return std::string(Trimmed(FilterOutEmojis(contact.Name)));
}

Task<> AddressBookImport::Run(Referral referral) {
    _referral = std::move(referral);
    _search->SetPlaceholder(_texts->Text("address_book_import_placeholder"));
    _search->Changed.Add(*this, [this](const std::string& text) { FilterContacts(text); });
    _searchButton->Clicked.Add(*this, [this] { _search->Focus(); });
    _loading = Load();
    auto closing = Choice(*_closeButton);
    co_await Until([&] { return _isLeft || closing.Done(); });
}

Task<> AddressBookImport::Load() {
    _face->ShowLoading();
    const auto contacts = co_await _sync->SyncContactList();
    if (!contacts) {
        Log::Error(contacts.Error());
        // Trying again puts a new Load into _loading, which starts over from the contacts.
        co_return _face->ShowFailed([this] { _loading = Load(); }, "sync_contacts_error_message");
    }
    std::vector<InvitableContact> sorted = *contacts;
    std::ranges::stable_sort(sorted, std::less());
    _all.clear();
    for (InvitableContact& contact : sorted) {
        std::string searched = contact.Name;
        for (const auto& [address, method] : SelectContactMethod::ChoicesOf(contact))
            searched += "\n" + address;
        _all.push_back({std::move(contact), ToLower(searched)});
    }
    // Uses what the search field holds by now, as the player may have typed while the contacts
    // were loading.
    FilterContacts(_search->Value());
    if (_all.empty()) {
        _social->DismissNewPlayerContacts();
        co_return;
    }
    const auto settings = co_await _accountSettings->GetAccountSettings();
    if (!settings) co_return Log::Error(settings.Error());  // the first invitation asks for the name
    _fullName = settings->full_name();
    // Refusing to give a name here ends the whole dialog through _isLeft, while in Invite it only
    // drops that invitation.
    if (!co_await HasFullName())
        _isLeft = true;
    else
        _social->DismissNewPlayerContacts();
}

// Nobody answers somebody without a name.
Task<bool> AddressBookImport::HasFullName() {
    if (!_fullName.empty()) co_return true;
    std::vector<std::string> names;
    for (const Entry& entry : _all) {
        constexpr int kLongest = 24;
        const std::string name = NameOf(entry.contact), begin = FirstUnits(name, kLongest);
        // A name of up to 24 units stays whole; one of 30 keeps its first 24 and gets the dots.
        names.push_back(begin == name ? name : begin + "...");
    }
    const auto name = co_await AskForFullName(*this, false, std::move(names));
    if (name) _fullName = *name;
    co_return name.has_value();
}

void AddressBookImport::FilterContacts(std::string_view searchString) {
    const std::string wanted = ToLower(searchString);
    // _shown points into _all, so any change to _all has to be followed by this method before the
    // list is used again. An empty search text is found in every entry and shows them all.
    _shown.clear();
    for (const Entry& entry : _all)
        if (entry.searched.find(wanted) != std::string::npos) _shown.push_back(&entry);
    _list->Show<SocialRow>(_shown.size(), [this](SocialRow& row, size_t i) {
        const InvitableContact& contact = _shown[i]->contact;
        const bool plays = contact.ContactType == ContactType::CallingGamePlayer;
        const bool playsElsewhere = contact.ContactType == ContactType::OtherGamePlayer;
        // Phone numbers go before emails. A contact whose method isn't Multiple has to bring at
        // least one of them, since front() needs an element.
        const auto& addresses = contact.PhoneNumbers.empty() ? contact.Emails : contact.PhoneNumbers;
        row.Show(plays            ? _apps->ThisGame().GameImage
                 : playsElsewhere ? "globe"
                                  : "",
                 NameOf(contact),
                 contact.ContactMethod == ContactMethod::Multiple
                     ? _texts->Text("multiple_contact_method_label")
                     : addresses.front());
        row.ShortenNote();
        row.unseen->Show(contact.IsNewlySignedUp);
        row.inviteButton->Show();
        row.inviteButton->SetText(ToUpper(
            _texts->Text(plays ? "calling_game_player_invite_prompt" : "not_game_player_invite_prompt")));
        row.inviteButton->Clicked.Add(*this, [this, &contact] {
            if (!_inviting.Running()) _inviting = Invite(contact);
        });
    });
    if (_shown.empty())
        _face->ShowEmpty("people",
                         _all.empty() ? "address_book_import_empty" : "address_book_import_not_found", "");
    else
        _face->Hide();
}

// Takes the contact by value: its entry in _all is erased below, and the confirmation still needs
// the name afterwards.
Task<> AddressBookImport::Invite(InvitableContact contact) {
    const bool plays = contact.ContactType == ContactType::CallingGamePlayer;
    if (!plays && !co_await HasFullName()) co_return;
    auto inviting = plays ? _invites->SendContactFriendInvite(*this, contact)
                          : _invites->SendGameInvite(*this, contact, _fullName, _referral);
    const bool isSent = co_await inviting;
    // When nothing was sent the contact stays in the list and can be invited again.
    if (!isSent) co_return;
    std::erase_if(_all, [&](const Entry& entry) { return entry.contact.ContactId == contact.ContactId; });
    FilterContacts(_search->Value());
    GenericConfirmationSignal message{
        .DescriptionText = _texts->Format("invite_sent_confirmation_message", contact.Name),
        .PrimaryButtonText = _texts->Text("cross_game_social_generic_ok")};
    co_await Ask<UiGenericConfirmation>(*this, std::move(message));
}

}  // namespace Orvex
