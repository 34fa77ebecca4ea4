/*
 * Carries social requests inside a proxy call and turns what comes back into a payload or a
 * Failure. SocialService remembers two things between calls, the host it was last sent to and
 * whether the player is banned. GameSocialService resets both before it hands each request on.
 */
#include "services/social/SocialService.h"

#include "protocol/platform/Proxy.pb.h"
#include "rpc/calls/Platform.h"

namespace Orvex {

using Com::Corvaneproject::Platform::ProxyResponseProto;
using Corvane::Platform::Mimeo::RpcException;

Task<Answer<std::string>> SocialService::Exchange(uint32_t action, std::string request, bool unbatched) {
    // Checked before anything is sent, so a known ban costs no request.
    if (_isDenied) co_return Failure{"Player is banned from social"};
    const auto wrap = [&](auto& envelope) {
        envelope.set_action(action);
        envelope.set_host(_host);
        envelope.set_payload(std::move(request));
    };
    // Whoever asks tells the player, if it concerns them.
    const ProcessActionParams params{.IgnoreErrorMessage = kAnyRefusal, .Unbatched = unbatched};
    const auto reply = Call<PlatformClientAction::PROXY_SOCIAL_ACTION>(wrap, params);
    try {
        co_await reply.Await(true, "");
    } catch (const RpcException& failure) {
        // The second argument is true where the call itself broke down, and below for UNSET and
        // TIMEOUT_ERROR; for refusals such as RATE_LIMITED it is false.
        co_return Failure{(failure.Status == RpcStatus::CancelledRequest
                               ? "Request was cancelled: " + std::to_string(failure.RpcId)
                               : "Request failed: " + EnumText(failure.Status)) +
                              ". Action id: 5012",
                          true};
    } catch (const std::exception&) {
        // If a result is there in spite of the exception, its status decides below.
        if (!reply.Result()) co_return Failure{"The reply can't be read", true};
    }
    const std::string status = RefusalOf(*reply);
    switch (reply->status()) {
        case ProxyResponseProto::COMPLETED_AND_REASSIGNED:
            // Kept for the next request; this one is already answered, so its payload is returned
            // as usual.
            _host = reply->assigned_host();
            [[fallthrough]];
        case ProxyResponseProto::COMPLETED:
            co_return reply->payload();
        case ProxyResponseProto::ACCESS_DENIED:
            // From here on the check at the top answers, until AskAnew is called.
            _isDenied = true;
            co_return Failure{"SendProxyRequest failed; player is banned from social: " + status};
        default:
            co_return Failure{"SendProxyRequest failed: " + status,
                              reply->status() == reply->UNSET || reply->status() == reply->TIMEOUT_ERROR};
    }
}

Task<Answer<std::string>> GameSocialService::Exchange(uint32_t action, std::string request, bool unbatched) {
    AskAnew();
    // Overwrites any host a former reply assigned, so a reassignment has no effect on this game's
    // next request.
    _host = _authManager->ServerHostPort();
    return SocialService::Exchange(action, std::move(request), unbatched);
}

}  // namespace Orvex
