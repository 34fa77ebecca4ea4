#include "platform/auth/TokenProviderService.h"

#include "platform/auth/AuthService.h"
#include "platform/auth/LogApi.h"

namespace Corvane::Platform::Auth {

bool TokenProviderService::PlaysBy(const AuthProvider& provider) const {
    return _authService->ActiveAuthProviderId() == provider.Id();
}

Promise<TokenProviderResult> TokenProviderService::RequestToken(const std::string& authProviderId) {
    const Promise<TokenProviderResult> promise;
    if (auto provider = _providers.Find(authProviderId))
        Run(std::move(provider), promise);
    else
        promise.Complete({.ErrorMsg = _providers.NotFound(authProviderId)});
    return promise;
}

Task<> TokenProviderService::Run(std::shared_ptr<AuthProvider> provider,
                                 Promise<TokenProviderResult> promise) {
    const std::string& name = provider->Name();
    if (_held.erase(provider->Id())) LogApi::Warn("Active {0}Token already exists.", name);

    TokenProviderResult result;
    AuthResult login{AuthEvent::Authorized};
    if (!PlaysBy(*provider)) login = co_await provider->Login({});
    result.WasCanceled = login.WasCanceled;
    if (login.AuthStatus == AuthEvent::Authorized) {
        try {
            result.Token = co_await provider->Credentials();
            result.Success = true;
        } catch (const std::exception& failure) {
            LogApi::Error("{0}", failure.what());
        }
    }
    if (result.Success) {
        const int token = _held[provider->Id()] = ++_lastToken;
        result.Finished = Promises::Receipt([self = Ref<TokenProviderService>(this), provider, token] {
            if (self) self->Release(*provider, token);
        });
    } else {
        result.ErrorMsg = name + " token request failed.";
    }
    promise.Complete(std::move(result));
}

void TokenProviderService::Release(AuthProvider& provider, int token) {
    const auto held = _held.find(provider.Id());
    if (held == _held.end() || held->second != token) return;
    _held.erase(held);
    if (!PlaysBy(provider)) provider.ClearCredentials();
}

}  // namespace Corvane::Platform::Auth
