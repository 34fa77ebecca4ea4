#include "platform/auth/FacebookAuthProvider.h"

#include "platform/auth/LogApi.h"
#include "protocol/auth/Token.pb.h"

namespace Corvane::Platform::Auth {

[[noreturn]] static void Fail(const SignInReply& reply) {
    if (reply.Canceled) throw SignInFailure("fb_auth_user_canceled", true);
    LogApi::Warn("Unhandled Facebook Login Error: {0}", reply.Error);
    throw SignInFailure("fb_auth_failed");
}

Task<> FacebookAuthProvider::Initialize() {
    if (!_facebook->IsInitialized()) co_await _facebook->Init();
}

Task<> FacebookAuthProvider::LogIn() {
    _facebook->LogOut();
    std::vector<std::string> permissions{"email"};
    const SignInReply reply = co_await _facebook->LogInWithReadPermissions(std::move(permissions));
    if (!_facebook->IsLoggedIn()) Fail(reply);
}

Task<> FacebookAuthProvider::SignIn(AuthProviderOptions) {
    co_await Initialize();
    co_await LogIn();
}

Task<> FacebookAuthProvider::SignInAgain() {
    co_await Initialize();
    if (!_facebook->IsLoggedIn()) co_await LogIn();
}

void FacebookAuthProvider::SignOut() {
    if (_facebook->IsInitialized()) _facebook->LogOut();
}

Task<std::string> FacebookAuthProvider::Credentials() {
    auto token = _facebook->CurrentAccessToken();
    if (!token || token->ExpirationTime - kRefreshMargin <= DateTime::UtcNow()) {
        const SignInReply reply = co_await _facebook->RefreshCurrentAccessToken();
        if (reply.Canceled) LogApi::Error("FB.RefreshAuthToken failed unexpectedly");
        if (reply.Canceled || !reply.Error.empty()) Fail(reply);
        token = _facebook->CurrentAccessToken();
    }
    if (!token) throw SignInFailure("fb_auth_failed");
    Token::FbTokenProto message;
    message.set_token(token->TokenString);
    co_return message.SerializeAsString();
}

}  // namespace Corvane::Platform::Auth
