#pragma once

#include "engine/core/Scoped.h"
#include "platform/auth/AuthProvider.h"
#include "runtime/promises/Promise.h"
#include "runtime/promises/Receipt.h"

namespace Corvane::Platform::Auth {

class AuthService;
using Promises::Promise;

struct TokenProviderResult {
    bool Success = false;
    std::string Token;  // a token message in its encoded form
    std::string ErrorMsg;
    bool WasCanceled = false;
    Promises::Receipt Finished;

    // Call it when the token is no longer needed.
    void CleanupToken() const { Finished.Complete(); }
};

// Tokens of identity providers for other purposes than to sign in: the player signs in with the provider only
// for that.
class TokenProviderService : public Service {
public:
    void RegisterTokenProviders(const std::vector<std::shared_ptr<AuthProvider>>& tokenProviders) {
        _providers.Register(tokenProviders);
    }
    std::vector<std::string> RegisteredTokenProviders() const { return _providers.Ids(); }

    // Always completes. With the provider that the player plays by, the token is the session's own.
    Promise<TokenProviderResult> RequestToken(const std::string& authProviderId);

private:
    Task<> Run(std::shared_ptr<AuthProvider> provider, Promise<TokenProviderResult> promise);
    void Release(AuthProvider& provider, int token);
    bool PlaysBy(const AuthProvider& provider) const;

    Inject<AuthService> _authService;
    AuthProviders _providers{"ITokenProvider"};
    std::map<std::string, int> _held;  // by provider: the token that is in use
    int _lastToken = 0;
};

}  // namespace Corvane::Platform::Auth
