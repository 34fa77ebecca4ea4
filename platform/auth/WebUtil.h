#pragma once

#include "engine/net/Http.h"
#include "engine/text/EnumNames.h"

namespace Corvane::Platform::Auth::WebUtil {

NAMED_ENUM(SendRequestResult, int32_t, Success, TimedOutError, NetworkError)

struct SentRequest {
    SendRequestResult Result = SendRequestResult::Success;  // also when the server refuses
    HttpReply Reply{};
};

// Gives up after so many seconds. Failures leave a line in the log.
Task<SentRequest> SendRequest(Http& http, HttpRequest request, double timeout);

}  // namespace Corvane::Platform::Auth::WebUtil
