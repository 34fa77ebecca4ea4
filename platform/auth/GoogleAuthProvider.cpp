#include "platform/auth/GoogleAuthProvider.h"

#include <nlohmann/json.hpp>

#include "platform/auth/AuthSettings.h"
#include "platform/auth/LogApi.h"
#include "protocol/auth/Token.pb.h"

namespace Corvane::Platform::Auth {

static constexpr const char* kLoginError = "Unhandled Google Login Error: {0}";

IGoogleSignIn& GoogleAuthProvider::Configured() {
    _google->SetConfiguration({.WebClientId = _settings->googleClientId});
    return *_google;
}

Task<> GoogleAuthProvider::SignIn(AuthProviderOptions) { Accept(co_await Configured().SignIn()); }

Task<> GoogleAuthProvider::SignInAgain() {
    _user = {};
    co_return;
}

void GoogleAuthProvider::SignOut() {
    _user = {};
    Configured().SignOut();
}

void GoogleAuthProvider::Accept(GoogleSignInReply reply) {
    if (reply.Canceled) throw SignInFailure("Canceled", true);
    if (!reply.Error.empty()) {
        LogApi::Warn(kLoginError, reply.Error);
        throw SignInFailure("Unknown");
    }
    // A session belongs to one player for as long as it lasts.
    if (!_user.Email.empty() && reply.Email != _user.Email) throw SignInFailure("Another account");
    _user = std::move(reply);
}

bool GoogleAuthProvider::IsTokenValid() const {
    if (_user.IdToken.empty()) return false;
    const auto claims = ReadClaims(_user.IdToken);
    if (!claims || !claims->contains("exp") || !(*claims)["exp"].is_number_integer()) return false;
    const DateTime soon = DateTime::UtcNow() + kRefreshMargin;
    return (*claims)["exp"].get<int64_t>() > std::chrono::floor<std::chrono::seconds>(soon.Reading).count();
}

Task<std::string> GoogleAuthProvider::Credentials() {
    if (!IsTokenValid()) {
        GoogleSignInReply reply = co_await Configured().SignInSilently();
        if (!reply.Error.empty()) {
            LogApi::Warn(kLoginError, reply.Error);
            reply = co_await Configured().SignIn();
        }
        Accept(std::move(reply));
    }
    if (_user.IdToken.empty()) throw SignInFailure("Empty Google IdToken.");
    Token::GoogleToken message;
    message.set_id_token(_user.IdToken);
    co_return message.SerializeAsString();
}

void ClearGoogleAuth(Container& scope) { scope.Make<GoogleAuthProvider>()->ClearCredentials(); }

}  // namespace Corvane::Platform::Auth
