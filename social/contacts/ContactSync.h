#pragma once

#include "social/contacts/NativeRequestService.h"

namespace Corvane::Platform::Protos {
class SyncContactListResponse_ContactPlayerProto;
}

namespace Orvex {

class ClientSettingsService;
class CrossGameSocialService;

enum class ContactType { Unset, NotGamePlayer, OtherGamePlayer, CallingGamePlayer };

// Somebody in the phone's address book who isn't a friend yet.
struct InvitableContact : ContactInfo {
    Orvex::ContactType ContactType{};
    bool IsNewlySignedUp = false;

    // Players come first, new ones among them, then by name.
    bool operator<(const InvitableContact& other) const;
};

// Finds out which of the phone's contacts play.
class ContactSync : public Service {
public:
    static constexpr const char* LastSyncTimestampKey = "F84B0B44-0617-478D-889D-6FE5F4B847A0";

    Task<Answer<std::vector<InvitableContact>>> SyncContactList();
    // The same behind the player's back, for those who have done it before. Ends when there is nothing more
    // to do, however that went.
    Task<> TryPeriodicRefreshContacts();
    bool ShouldRefresh(int64_t contactSyncIntervalMs) const;

    // Those whom the server can compare. Who shares the first address with another is left out.
    static std::vector<ContactInfo> FilterContactList(std::vector<ContactInfo> contactList);
    // None for friends, for those who have been asked, and for whoever wasn't sent.
    static std::optional<InvitableContact> GetInvitableContact(
        const Corvane::Platform::Protos::SyncContactListResponse_ContactPlayerProto& found,
        std::span<const ContactInfo> contacts);

private:
    Inject<ClientSettingsService> _clientSettings;
    Inject<CrossGameSocialService> _social;
    Inject<NativeRequestService> _phone;
    Inject<StoredSettings> _settings;
};

}  // namespace Orvex
