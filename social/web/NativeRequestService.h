#pragma once

#include "social/NativeRequests.h"

// What the web app's page may ask of the phone.
namespace Orvex::SocialWebview {

// As a page sees it; this phone never says "Prompt".
enum class PermissionStatus { Granted = 1, Prompt = 2, Denied = 3 };

class NativeRequestService : public NativeRequests {
public:
    static constexpr const char* kManagedApi = "com.corvanelabs.platform.socialwebview.ManagedApi";
    NativeRequestService() : NativeRequests(kManagedApi) {}

    void CopyToClipboard(const std::string& contentToCopy);
    Task<Answer<PermissionStatus>> HasLocationWhenInUsePermission();
    Task<Answer<PermissionStatus>> HasNotificationPermission();
    // These ask the player, once.
    Task<Answer<PermissionStatus>> RequestLocationWhenInUsePermission();
    Task<Answer<PermissionStatus>> RequestNotificationPermission();

private:
    Task<Answer<PermissionStatus>> AskFor(const char* request, const char* permissionType);
};

}  // namespace Orvex::SocialWebview
