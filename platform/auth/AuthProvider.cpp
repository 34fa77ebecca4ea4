/*
 * Holds what identity providers share. Both kinds of login pass through Outcome, which turns
 * exceptions into an AuthResult, so callers needn't catch a failed sign-in. Credentials are
 * answered through a callback by one task at a time, which a new request, signing out or
 * destruction stops. AuthProviders keeps the providers by id.
 */
#include "platform/auth/AuthProvider.h"

#include <nlohmann/json.hpp>

#include "platform/auth/LogApi.h"
#include "runtime/text/Base64.h"

namespace Corvane::Platform::Auth {

AuthProvider::AuthProvider(std::string id, std::string name, std::string loginFailed)
    : _id(std::move(id)), _name(std::move(name)), _loginFailed(std::move(loginFailed)) {}

Task<AuthResult> AuthProvider::Login(AuthProviderOptions options) {
    // Has to come before SignIn, or it would wipe the new player's credentials.
    ClearCredentials();
    return Outcome(SignIn(std::move(options)));
}

Task<AuthResult> AuthProvider::LoginWithCachedCredentials() { return Outcome(SignInAgain()); }

Task<AuthResult> AuthProvider::Outcome(Task<> signIn) {
    AuthResult result{AuthEvent::Authorized};
    try {
        co_await signIn;
    } catch (const std::exception& failure) {
        LogApi::Warn(_loginFailed, failure.what());
        result.AuthStatus = AuthEvent::Unauthorized;
        // Only a SignInFailure can say that the player canceled or why a login was refused; other
        // exceptions leave both at their defaults.
        if (const auto* refused = dynamic_cast<const SignInFailure*>(&failure)) {
            result.WasCanceled = refused->WasCanceled;
            result.AuthProviderResponse = refused->Response;
        }
    }
    co_return result;
}

void AuthProvider::GetCredentials(Callback callback) {
    // A newer request takes the place of one still under way.
    _answering.Stop();
    _answering = Answer(std::move(callback));
}

Task<> AuthProvider::Answer(Callback callback) {
    std::optional<std::string> credentials;
    try {
        credentials = co_await Credentials();
    } catch (const std::exception& failure) {
        LogApi::Error("{0}", failure.what());
    }
    // Outside the try, so that an exception from the callback isn't taken for missing credentials.
    // After a failure the callback still runs, with nothing in it.
    callback(std::move(credentials));
}

void AuthProvider::ClearCredentials() {
    _answering.Stop();
    SignOut();
}

std::optional<nlohmann::json> AuthProvider::ReadClaims(std::string_view token) const {
    const size_t first = token.find('.');
    if (first == token.npos) {
        LogApi::Error("Unable to parse {0} JWT - wrong length.", _name);
        return std::nullopt;
    }
    // The part between the first two dots: "aa.bb.cc" gives "bb". Without a second dot the length
    // is huge and substr takes all the rest.
    const auto payload = FromBase64Url(token.substr(first + 1, token.find('.', first + 1) - first - 1));
    if (!payload) return std::nullopt;
    // With false, broken JSON gives a discarded value instead of an exception; that is no object,
    // so it ends as an empty one.
    auto claims = nlohmann::json::parse(*payload, nullptr, false);
    return claims.is_object() ? std::move(claims) : nlohmann::json::object();
}

void AuthProviders::Register(const std::vector<std::shared_ptr<AuthProvider>>& providers) {
    // Providers ahead of the duplicate stay registered, those after it are not looked at.
    for (const auto& provider : providers)
        if (!_providers.try_emplace(provider->Id(), provider).second)
            return LogApi::Error("{0} already registered: {1}", _kind, provider->Id());
}

std::shared_ptr<AuthProvider> AuthProviders::Find(const std::string& id) const {
    const auto found = _providers.find(id);
    if (found != _providers.end()) return found->second;
    LogApi::Error("{0}", NotFound(id));
    return nullptr;
}

std::vector<std::string> AuthProviders::Ids() const {
    std::vector<std::string> ids;
    for (const auto& [id, provider] : _providers) ids.push_back(id);
    return ids;
}

}  // namespace Corvane::Platform::Auth
