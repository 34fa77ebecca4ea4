#pragma once

#include "app/screens/Dialog.h"
#include "app/widgets/ListFace.h"
#include "engine/core/Flow.h"
#include "social/contacts/ContactInvites.h"

namespace Orvex {

class AccountSettingsService;

// The phone's contacts, those who play first. Each can be invited.
class AddressBookImport : public Dialog {
public:
    // Until the player has had enough.
    Task<> Run(Referral referral);
    // By any part of a name, an address or a number.
    void FilterContacts(std::string_view searchString);

private:
    struct Entry {
        InvitableContact contact;
        std::string searched;  // in small letters
    };
    Task<> Load();
    Task<bool> HasFullName();
    Task<> Invite(InvitableContact contact);

    Slot<Button> _closeButton{this, "closeButton"}, _searchButton{this, "searchButton"};
    Slot<TextField> _search{this, "search"};
    Slot<ListView> _list{this, "list"};
    Slot<ListFace> _face{this, "face"};

    Inject<AccountSettingsService> _accountSettings;
    Inject<AppInfoList> _apps;
    Inject<ContactInvites> _invites;
    Inject<ContactSync> _sync;
    Inject<CrossGameSocialService> _social;
    Inject<SocialTexts> _texts;
    std::vector<Entry> _all;
    std::vector<const Entry*> _shown;
    std::string _fullName;
    Referral _referral;
    Flow _loading, _inviting;
    bool _isLeft = false;
};

}  // namespace Orvex
