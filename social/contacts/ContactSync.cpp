/*
 * Compares the phone's contacts with the players the server knows and keeps those who can still be
 * invited. SyncContactList filters the contacts, sends them in pages and lets GetInvitableContact
 * turn each answer back into a contact by its id. A sync without failures stores its time;
 * ShouldRefresh measures the age of that time, and TryPeriodicRefreshContacts repeats the sync
 * when it is too old.
 */
#include "social/contacts/ContactSync.h"

#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "protocol/social/SocialV2.pb.h"
#include "runtime/Epoch.h"
#include "runtime/math/FirstOrNull.h"
#include "social/contacts/CrossGameSocialService.h"
#include "social/crossgame/ClientSettings.h"

namespace Orvex {

using Features = Corvane::Platform::Protos::SocialClientFeatures::CrossGameSocialClientSettingsProto;

// In milliseconds, the unit of the stored time and of the interval it is compared with.
static int64_t Now() { return Utils::Epoch::CurrentLong() * 1000; }

bool InvitableContact::operator<(const InvitableContact& other) const {
    // The higher type sorts first, so this leans on the order of the enum: CallingGamePlayer,
    // OtherGamePlayer, NotGamePlayer. Moving its values would reorder the list.
    if (ContactType != other.ContactType) return ContactType > other.ContactType;
    if (IsNewlySignedUp != other.IsNewlySignedUp) return IsNewlySignedUp;
    return Culture::Current().Compare(Name, other.Name, true) < 0;
}

std::vector<ContactInfo> ContactSync::FilterContactList(std::vector<ContactInfo> contactList) {
    std::set<std::string> known;
    std::erase_if(contactList, [&](const ContactInfo& contact) {
        const std::string id = contact.ContactId;
        // The id is only noted once the name and the id are known to be there. A nameless contact
        // with id "a" thus doesn't push out a later "a" that has a name; of two named ones the
        // first stays.
        return contact.Name.empty() || id.empty() || !known.insert(id).second;
    });
    return contactList;
}

std::optional<InvitableContact> ContactSync::GetInvitableContact(
    const Corvane::Platform::Protos::SyncContactListResponse_ContactPlayerProto& found,
    std::span<const ContactInfo> contacts) {
    const auto* contact =
        FirstOrNull(contacts, [&](const ContactInfo& one) { return one.ContactId == found.contact_id(); });
    if (!contact) {
        Log::Error("Server returned a contact that was not sent");
        return {};
    }
    // Any status but zero rules the contact out.
    if (found.status()) return {};
    InvitableContact invitable{*contact, ContactType::NotGamePlayer};
    // Several players can stand behind one contact. A single friend, or the player's own account,
    // drops the contact altogether; otherwise the best type wins, so OtherGamePlayer and
    // CallingGamePlayer together give CallingGamePlayer. With no player it stays NotGamePlayer.
    for (const auto& player : found.player()) {
        if (player.is_friend() || player.is_self()) return {};
        invitable.ContactType =
            std::max(invitable.ContactType, player.is_calling_game_player() ? ContactType::CallingGamePlayer
                                                                            : ContactType::OtherGamePlayer);
        invitable.IsNewlySignedUp |= player.is_calling_game_player() && player.is_newly_signed_up_player();
    }
    return invitable;
}

Task<Answer<std::vector<InvitableContact>>> ContactSync::SyncContactList() {
    auto askingSettings = _clientSettings->GetClientSettings();
    auto askingContacts = _phone->GetContactList();
    const auto settings = co_await askingSettings;
    const auto contactList = co_await askingContacts;
    if (!settings || !contactList) co_return Failure{settings.Error() + contactList.Error()};

    const std::vector<ContactInfo> contacts = FilterContactList(*contactList);
    // The pages are views into contacts, which therefore has to stay unchanged until the last
    // reply is in.
    const std::span<const ContactInfo> all(contacts);
    const size_t page = size_t(settings->ContactListSyncPageSize);
    std::vector<InvitableContact> invitable;
    std::string failures;
    _social->AskAnew();
    // So many pages travel at once; the next ones wait for all of them.
    for (size_t sent = 0; sent < all.size();) {
        std::vector<Task<AnswerTo<SocialAction::SYNC_CONTACT_LIST_V2>>> pages;
        // With 250 contacts, pages of 100 and two calls at once, the first round sends 100 and
        // 100, the second 50.
        for (int i = 0; i < settings->MaxConcurrentRpcs && sent < all.size(); ++i) {
            const auto part = all.subspan(sent, std::min(page, all.size() - sent));
            Log::Info("Sending page of contacts with size " + std::to_string(part.size()));
            pages.push_back(_social->SyncContactList(part));
            sent += part.size();
        }
        // A call without a reply ends the sync once its round is in. A refusal from the server is
        // only noted, and the later rounds still go out before the whole fails.
        std::string lost;
        for (auto& asking : pages) {
            const auto reply = co_await asking;
            if (!reply) {
                lost += reply.Error();
                continue;
            }
            if (const std::string refusal = RefusalOf(*reply); !refusal.empty())
                failures += "Failed to sync contacts with result " + refusal + ". ";
            for (const auto& found : reply->contact_player())
                if (auto contact = GetInvitableContact(found, all)) invitable.push_back(std::move(*contact));
        }
        if (!lost.empty()) co_return Failure{lost};
    }
    if (!failures.empty()) co_return Failure{failures};
    // Written only when no page failed, so after a failure the earlier time stands and a refresh
    // that was due stays due.
    _settings->SetString(LastSyncTimestampKey, std::to_string(Now()));
    co_return invitable;
}

bool ContactSync::ShouldRefresh(int64_t contactSyncIntervalMs) const {
    const std::string last = _settings->GetString(LastSyncTimestampKey);
    // No stored time means no sync has succeeded here yet, and the first one is left to the
    // player. An unreadable time also gives false. The interval must be exceeded: synced at 1000
    // with an interval of 4000, 5000 is too early and 5001 is due.
    if (last.empty()) return false;
    const auto ms = ParseInteger(last);
    if (!ms) Log::Error("Failed to parse refresh time string " + last);
    return ms && Now() - *ms > contactSyncIntervalMs;
}

Task<> ContactSync::TryPeriodicRefreshContacts() {
    if (!co_await _phone->HasReadContactPermission())
        co_return Log::Info("Do not have read contact permission. Skipping periodic contact refresh.");
    const auto settings = co_await _clientSettings->GetClientSettings();
    if (!settings)
        co_return Log::Error("Failed to get client settings with error " + settings.Error() +
                             ", skipping refresh");
    // The contacts found are dropped here; what remains is that the server has the current list
    // and the new time is stored.
    if (settings->Allows(Features::ADDRESS_BOOK_IMPORT) && ShouldRefresh(settings->ContactListSyncInterval))
        co_await SyncContactList();
}

}  // namespace Orvex
