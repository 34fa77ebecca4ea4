#pragma once

#include "social/NativeRequests.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

enum class ContactMethod { Unset, Sms, Email, Multiple };
NAMED_ENUM(PermissionType, int32_t, UNSET, READ_CONTACTS)
enum class RequestPermissionResult { Unset, Granted, AlreadyRequested, Denied };

// Somebody in the phone's address book.
struct ContactInfo {
    ContactInfo() = default;
    ContactInfo(std::string name, std::vector<std::string> emails, std::vector<std::string> phoneNumbers);

    std::string Name;  // empty where the phone only repeats an address
    std::vector<std::string> Emails, PhoneNumbers;
    std::string ContactId;  // one of their addresses; empty without any
    Orvex::ContactMethod ContactMethod{};
};

// The phone's address book and what goes with it.
class NativeRequestService : public NativeRequests {
public:
    static constexpr const char* kManagedApi = "com.corvanelabs.platform.crossgamesocial.ManagedApi";
    // The phone was asked once, whatever it said; the key holds 1.
    static constexpr const char* HasRequestedReadContactsKey = "979F4E50-D45E-4CED-8CED-960A300FEC03";
    NativeRequestService() : NativeRequests(kManagedApi) {}

    // False as well when the phone can't say.
    Task<bool> HasReadContactPermission();
    // The phone asks the player once; after that only its settings help. Unset when it can't say.
    Task<RequestPermissionResult> RequestPermission();
    void OpenAppSettings() { Send("OpenAppSettings"); }
    Task<Answer<int>> GetNativeVersion();
    Task<Answer<std::vector<ContactInfo>>> GetContactList();
    void SendSms(const std::string& smsAddress, const std::string& smsBody);

private:
    Inject<StoredSettings> _settings;
};

}  // namespace Orvex
