/*
 * Lists, adds and removes the logins of the player's account and keeps the server's latest list in
 * _known. The public tasks end with a text key for an error or with an empty string. When adding
 * or removing fails, the reply alone doesn't decide: IsLinked fetches the list again, and what it
 * says about the provider settles whether the player sees an error.
 */
#include "social/crossgame/AccountLinkService.h"

#include "engine/core/Log.h"
#include "platform/auth/AuthService.h"
#include "platform/auth/TokenProviderService.h"
#include "protocol/platform/LoginActions.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/calls/Platform.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

// Refusals are told in the settings.
static constexpr ProcessActionParams kQuiet{.IgnoreErrorMessage = kAnyRefusal};

std::vector<AccountLinkService::Provider> AccountLinkService::Providers() const {
    // This table fixes the order and the names shown; providers without a token provider on this
    // device are taken out.
    std::vector<Provider> providers{{"google", "Google"}, {"facebook", "Facebook"}, {"apple", "Apple"}};
    const std::vector<std::string> here = _tokens->RegisteredTokenProviders();
    std::erase_if(providers,
                  [&](const Provider& provider) { return !std::ranges::count(here, provider.id); });
    return providers;
}

bool AccountLinkService::AllowUnlinkLogin(std::string_view providerId) const {
    return providerId != _auth->ActiveAuthProviderId();
}

template <class Reply>
void AccountLinkService::Keep(const Reply& reply) {
    // Each reply holds the whole list, so the old one goes first; otherwise removed logins would
    // stay.
    _known.clear();
    for (const auto& login : reply.login_detail()) _known.emplace(login.auth_provider_id(), login.email());
}

Task<std::string> AccountLinkService::GetLinkedLogins() {
    const auto reply = co_await _playerApi->GetListLoginAction();
    if (!reply->success()) co_return "get_providers_error_message";
    Keep(*reply);
    co_return "";
}

// For a failure: the server may have done it now, or at an earlier try, although its answer got lost.
Task<bool> AccountLinkService::IsLinked(std::string providerId) {
    const auto reply = co_await UntilAnswered(*this, [this] { return _playerApi->GetListLoginAction(); });
    // If even this is refused, the list known so far decides.
    if (reply->success()) Keep(*reply);
    co_return _known.contains(providerId);
}

// Takes the id by value, because the task outlives the caller's argument while it waits.
Task<std::string> AccountLinkService::AddLinkedLogin(std::string providerId) {
    const auto token = co_await _tokens->RequestToken(providerId);
    // Ends like a success, without an error to show; only the cached list tells the difference.
    if (token.WasCanceled) co_return "";
    if (!token.Success) {
        Log::Error("Get Token failed with error: " + token.ErrorMsg);
        co_return "add_login_error_message";
    }
    const auto fill = [&](auto& request) {
        request.set_auth_provider_id(providerId);
        request.set_inner_message(token.Token);
    };
    const auto reply = co_await Call<PlatformClientAction::ADD_LOGIN_ACTION>(fill, kQuiet);
    // Only after the call, which reads the token through fill, and before the check, so that it
    // happens after a refusal too.
    token.CleanupToken();
    if (!reply->success()) {
        if (co_await IsLinked(providerId)) co_return "";
        co_return reply->status() == reply->LOGIN_TAKEN ? "login_taken_error_message"
                                                        : "add_login_error_message";
    }
    Keep(*reply);
    co_return "";
}

Task<std::string> AccountLinkService::RemoveLinkedLogin(std::string providerId) {
    const auto fill = [&](auto& request) { request.set_auth_provider_id(providerId); };
    const auto reply = co_await Call<PlatformClientAction::REMOVE_LOGIN_ACTION>(fill, kQuiet);
    if (!reply->success()) {
        // The reverse of adding: a login that is no longer listed counts as removed, whatever the
        // reply said.
        if (!co_await IsLinked(providerId)) co_return "";
        co_return reply->status() == reply->LOGIN_NOT_REMOVABLE ? "login_not_removable_error_message"
                                                                : "remove_login_error_message";
    }
    Keep(*reply);
    co_return "";
}

}  // namespace Orvex
