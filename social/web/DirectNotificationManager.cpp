/*
 * Registers or unregisters the phone's push token with the social app's server. It first gets a
 * web token, then starts the request and leaves it in the slot the caller chose, where the next
 * call looks for one still running.
 */
#include "social/web/DirectNotificationManager.h"

#include "engine/net/Http.h"
#include "runtime/log/Log.h"
#include "social/web/WebBackend.h"
#include "social/web/WebView.h"

namespace Orvex {

using Corvane::Platform::Debugging::Log;

// The strings are taken by value because the coroutine outlives the call that started it; sending
// refers to a member of the manager.
Task<> DirectNotificationManager::Send(std::string path, std::string firebaseToken,
                                       Task<Answer<std::string>>& sending) {
    if (sending.Running()) {
        Log::ErrorToChannel(kHearthlightLog,
                            "Ignoring new request to register push notification token as "
                            "request already in progress");
        co_return;
    }
    const auto token = co_await _backend->GetWebToken();
    if (!token) {
        Log::ErrorToChannel(kHearthlightLog,
                            "Failed to get web token for push notifications with message {0}", token.Error());
        co_return;
    }
    // A successful answer can still hold an empty token, so this is checked apart from the failure
    // above.
    if (token->empty()) {
        Log::ErrorToChannel(kHearthlightLog, "Invalid token for push registration");
        co_return;
    }
    sending = _backend->Get(WebBackend::kAddress + path + "?t=" + UrlEncode(*token) +
                            "&gcmToken=" + UrlEncode(firebaseToken) + "&os=android");
}

}  // namespace Orvex
