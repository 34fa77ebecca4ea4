/*
 * Puts named questions to the phone and turns its JSON replies into the game's own types. Each
 * question waits on Ask, and a failed reply becomes false, Unset or the failure's reason,
 * depending on what the method can return. RequestPermission also leaves a mark in the stored
 * settings, so its result depends on earlier calls. Address book entries pass through the
 * ContactInfo constructor, which derives the id and the contact method from the addresses.
 */
#include "social/contacts/NativeRequestService.h"

#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"

namespace Orvex {

namespace {

struct AndroidVersionResponse {
    int AndroidVersion = 0;
};
struct PermissionGrantedResponse {
    bool PermissionGranted = false;
};
struct JsonContact {
    std::string DisplayName;
    std::vector<std::string> Emails, PhoneNumbers;
};
struct GetContactListResponse {
    std::vector<JsonContact> ContactList;
};
struct SendSmsRequest {
    std::string SmsAddress, SmsBody;
};
// Member names are the JSON keys, so renaming one changes what is exchanged with the phone. With
// defaults, a missing key is no error: an entry without "Emails" gets an empty list.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(AndroidVersionResponse, AndroidVersion)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PermissionGrantedResponse, PermissionGranted)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(JsonContact, DisplayName, Emails, PhoneNumbers)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(GetContactListResponse, ContactList)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(SendSmsRequest, SmsAddress, SmsBody)

}  // namespace

ContactInfo::ContactInfo(std::string name, std::vector<std::string> emails,
                         std::vector<std::string> phoneNumbers)
    : Name(std::move(name)), Emails(std::move(emails)), PhoneNumbers(std::move(phoneNumbers)) {
    // E-mail addresses outrank numbers: these serve for the id only if there is no e-mail address.
    const auto& addresses = Emails.empty() ? PhoneNumbers : Emails;
    if (addresses.empty()) return;
    // Taking the least by culture order makes the id independent of the order in the address book:
    // "b@x" and "a@x" give "a@x" either way round.
    ContactId = *std::ranges::min_element(
        addresses, [](const auto& a, const auto& b) { return Culture::Current().Compare(a, b) < 0; });
    // Both lists count here, so one e-mail address and one number make Multiple, although the id
    // is the e-mail address.
    ContactMethod = Emails.size() + PhoneNumbers.size() > 1 ? Orvex::ContactMethod::Multiple
                    : Emails.empty()                        ? Orvex::ContactMethod::Sms
                                                            : Orvex::ContactMethod::Email;
}

Task<bool> NativeRequestService::HasReadContactPermission() {
    const auto reply = co_await Ask<PermissionGrantedResponse>("HasReadContactPermission");
    co_return reply && reply->PermissionGranted;
}

Task<RequestPermissionResult> NativeRequestService::RequestPermission() {
    if (_settings->GetInt(HasRequestedReadContactsKey) == 1)
        co_return RequestPermissionResult::AlreadyRequested;
    const auto reply = co_await Ask<PermissionGrantedResponse>("RequestReadContactPermission");
    // Leaves the key unset, so a later call can still ask.
    if (!reply) co_return RequestPermissionResult::Unset;
    _settings->SetInt(HasRequestedReadContactsKey, 1);
    co_return reply->PermissionGranted ? RequestPermissionResult::Granted : RequestPermissionResult::Denied;
}

Task<Answer<int>> NativeRequestService::GetNativeVersion() {
    const auto reply = co_await Ask<AndroidVersionResponse>("GetAndroidVersion");
    if (!reply) co_return reply.Why();
    co_return reply->AndroidVersion;
}

Task<Answer<std::vector<ContactInfo>>> NativeRequestService::GetContactList() {
    const auto reply = co_await Ask<GetContactListResponse>("GetContactList");
    if (!reply) co_return reply.Why();
    std::vector<ContactInfo> contacts;
    for (const JsonContact& entry : reply->ContactList) {
        // An exact comparison: "B@x" beside the address "b@x" still passes as a name.
        const bool isNamed = !std::ranges::count(entry.Emails, entry.DisplayName) &&
                             !std::ranges::count(entry.PhoneNumbers, entry.DisplayName);
        contacts.emplace_back(isNamed ? entry.DisplayName : "", entry.Emails, entry.PhoneNumbers);
    }
    co_return contacts;
}

void NativeRequestService::SendSms(const std::string& smsAddress, const std::string& smsBody) {
    Send("SendSms", SendSmsRequest{smsAddress, smsBody});
}

}  // namespace Orvex
