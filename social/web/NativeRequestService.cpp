/*
 * Turns typed calls into named requests to the phone and its replies back into permission states.
 * The four permission calls meet in AskFor, which sends the permission's name, waits for the reply
 * and parses the status text; copying to the clipboard is sent without waiting for an answer.
 */
#include "social/web/NativeRequestService.h"

#include "engine/text/EnumNames.h"
#include "runtime/log/Log.h"

namespace Orvex::SocialWebview {

using Corvane::Platform::Debugging::Assert;

namespace {

// As the phone names them.
NAMED_ENUM(NativePermission, int32_t, Granted, Denied)

struct CopyToClipboardRequest {
    // The macros below use the field names as JSON keys, so renaming a field changes the message.
    std::string ContentToCopy;
};
struct PermissionRequest {
    std::string PermissionType;
};
struct PermissionStatusResponse {
    std::string PermissionStatus;
};
// The reply's macro has defaults: a missing PermissionStatus leaves the string empty instead of
// throwing.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(CopyToClipboardRequest, ContentToCopy)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(PermissionRequest, PermissionType)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PermissionStatusResponse, PermissionStatus)

constexpr const char *kLocation = "LocationWhenInUse", *kNotifications = "Notifications";

}  // namespace

void NativeRequestService::CopyToClipboard(const std::string& contentToCopy) {
    Send("CopyToClipboard", CopyToClipboardRequest{contentToCopy});
}

Task<Answer<PermissionStatus>> NativeRequestService::HasLocationWhenInUsePermission() {
    return AskFor("HasPermission", kLocation);
}
Task<Answer<PermissionStatus>> NativeRequestService::HasNotificationPermission() {
    return AskFor("HasPermission", kNotifications);
}
Task<Answer<PermissionStatus>> NativeRequestService::RequestLocationWhenInUsePermission() {
    return AskFor("RequestPermission", kLocation);
}
Task<Answer<PermissionStatus>> NativeRequestService::RequestNotificationPermission() {
    return AskFor("RequestPermission", kNotifications);
}

// The coroutine keeps the bare pointers across its wait, so callers must pass strings that last,
// as the literals here do.
Task<Answer<PermissionStatus>> NativeRequestService::AskFor(const char* request, const char* permissionType) {
    PermissionRequest about{permissionType};
    const auto reply = co_await Ask<PermissionStatusResponse>(request, std::move(about));
    if (!reply) co_return reply.Why();
    const auto status = Engine::ParseEnum<NativePermission>(reply->PermissionStatus);
    if (!status) co_return Failure{"Failed to parse permission status returned " + reply->PermissionStatus};
    Assert::That(!EnumName(*status).empty(), "Unrecognized permission status");
    // Prompt can't come out of here; whatever isn't Granted counts as Denied.
    co_return *status == NativePermission::Granted ? PermissionStatus::Granted : PermissionStatus::Denied;
}

}  // namespace Orvex::SocialWebview
