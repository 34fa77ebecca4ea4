/*
 * Answers questions that a web page asks of the game and the phone. Take finds the row of the
 * table that fits the message and starts its answer method; Settle waits for the result and
 * resolves or rejects the page's promise by running a script in it. Answer methods return text
 * that is pasted into that script as a value, so it must be a valid script expression, while a
 * Failure becomes the reason for the rejection.
 */
#include "social/web/PageRequests.h"

#include <nlohmann/json.hpp>

#include "runtime/log/Log.h"
#include "social/web/LocationPinger.h"
#include "social/web/NativeRequestService.h"
#include "world/hud/HearthlightController.h"

namespace Orvex {

using Corvane::Platform::Debugging::Log;
using SocialWebview::PermissionStatus;

// An empty name fits whatever the message says; the two Permissions.query rows are told apart by
// theirs. The first fitting row wins.
const PageRequests::Request PageRequests::kRequests[] = {
    {"RegionalChat.requestCurrentRegion", "", &PageRequests::Region},
    {"Permissions.query", "notifications", &PageRequests::QueryNotifications},
    {"Permissions.query", "geolocation", &PageRequests::QueryLocation},
    {"PushNotifications.requestPermission", "", &PageRequests::RequestNotifications},
    {"Geolocation.getCurrentPosition", "", &PageRequests::Position},
    {"Clipboard.write", "", &PageRequests::Copy},
};

// Each x stands for a lowercase hex digit, and the fixed prefix has no x of its own. Other
// characters, and the length, must match exactly, apart from one newline allowed at the end.
bool PageRequests::IsValidPromiseId(std::string_view id) {
    static constexpr std::string_view kPattern =
        "hearthlight-async-interop-xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
    if (id.ends_with('\n')) id.remove_suffix(1);
    return std::ranges::equal(id, kPattern, [](char c, char wanted) {
        return wanted == 'x' ? (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') : c == wanted;
    });
}

bool PageRequests::Take(WebView& page, const WebMessage& message) {
    for (const Request& request : kRequests) {
        if (request.action != message["action"]) continue;
        if (!request.name.empty() && request.name != message["name"]) continue;
        Log::VerboseToChannel(kHearthlightLog, "Handling {0} {1}", request.action, request.name);
        const std::string id = message["promiseId"];
        // Checked before the answer method is called, so a message with a bad id neither asks the
        // player for anything nor touches the clipboard. It still counts as taken, and the caller
        // won't report it as unhandled.
        if (IsValidPromiseId(id))
            Settle(Ref<WebView>(&page), id, (this->*request.answer)(message));
        else
            Log::ErrorToChannel(kHearthlightLog,
                                id.empty() ? "The message has no promise id" : "Invalid Promise ID");
        return true;
    }
    return false;
}

Task<> PageRequests::Settle(Ref<WebView> page, std::string promiseId, Asked asked) {
    const auto answer = co_await asked;
    // The page may have been closed during the wait, for instance while the player was deciding on
    // a permission.
    if (!page) co_return;
    if (!answer) Log::ErrorToChannel(kHearthlightLog, "{0}", answer.Error());
    // A value goes in as it is, an error is quoted first. A granted permission gives resolve(id,
    // {granted: true}).
    page->EvaluateJavaScript(std::string("window.__HEARTHLIGHT_INTEROP_RESOLVER__.") +
                             (answer ? "resolve(" : "reject(") + ScriptText(promiseId) + ", " +
                             (answer ? *answer : ScriptText(answer.Error())) + ")");
}

PageRequests::Asked PageRequests::Region(WebMessage) {
    // The provider is injected as optional, so it can be null here.
    if (!_regions) co_return Failure{"Game did not provide a region hash provider"};
    const RegionInfo region = _regions->GetCurrentRegion();
    const nlohmann::ordered_json info = {{"crossFactionRegionHash", region.CrossFactionRegionHash},
                                         {"factionRegionHash", region.FactionRegionHash},
                                         {"regionName", region.RegionName}};
    // JSON text is also a valid script expression, so the dump can go straight into the call.
    co_return nlohmann::ordered_json{{"regionInfo", info}}.dump();
}

static Answer<std::string> State(const Answer<PermissionStatus>& status) {
    if (!status) return status.Why();
    return std::string(*status == PermissionStatus::Granted  ? "{state: 'granted'}"
                       : *status == PermissionStatus::Prompt ? "{state: 'prompt'}"
                                                             : "{state: 'denied'}");
}
PageRequests::Asked PageRequests::QueryNotifications(WebMessage) {
    co_return State(co_await _phone->HasNotificationPermission());
}
PageRequests::Asked PageRequests::QueryLocation(WebMessage) {
    co_return State(co_await _phone->HasLocationWhenInUsePermission());
}
PageRequests::Asked PageRequests::RequestNotifications(WebMessage) {
    const auto status = co_await _phone->RequestNotificationPermission();
    if (!status) co_return status.Why();
    co_return std::string(*status == PermissionStatus::Granted ? "{granted: true}" : "{granted: false}");
}

// Asks for the permission first, since waiting for a position is of no use without it. The wait
// then has the default limit of 10 seconds, and running out of it rejects the promise.
PageRequests::Asked PageRequests::Position(WebMessage) {
    const auto status = co_await _phone->RequestLocationWhenInUsePermission();
    if (!status) co_return status.Why();
    if (*status != PermissionStatus::Granted)
        co_return Failure{"User did not grant permissions for location"};
    const auto location = co_await _location->GetValidLocation();
    if (!location) co_return Failure{"Timeout when retrieving location with error " + location.Error()};
    // Doubled braces print as single ones: 1.5 and 2.5 give {coords: {latitude: 1.5, longitude:
    // 2.5}}. A decimal comma would break the script, hence the invariant culture.
    co_return Format(Culture::Invariant(), "{{coords: {{latitude: {0}, longitude: {1}}}}}",
                     location->Latitude, location->Longitude);
}

PageRequests::Asked PageRequests::Copy(WebMessage message) {
    // Nothing comes back from the phone, so the page's promise resolves without telling whether
    // the copy worked.
    _phone->CopyToClipboard(message["string"]);
    co_return "{}";
}

}  // namespace Orvex
