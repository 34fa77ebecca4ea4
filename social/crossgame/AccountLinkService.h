#pragma once

#include "rpc/BasePlatformApi.h"

namespace Corvane::Platform::Auth {
class AuthService;
class TokenProviderService;
}  // namespace Corvane::Platform::Auth

namespace Orvex {

class PlayerApi;

// The ways to sign in to the player's account.
class AccountLinkService : public BasePlatformApi {
public:
    struct Provider {
        const char *id, *name;
    };
    // Those that this device has.
    std::vector<Provider> Providers() const;

    // E-mail addresses by provider.
    using LoginDetails = std::map<std::string, std::string, std::less<>>;
    const LoginDetails& CachedLoginDetails() const { return _known; }

    // These end with the key of an error's text, or with nothing.
    Task<std::string> GetLinkedLogins();
    // The player signs in there first, and may think better of it.
    Task<std::string> AddLinkedLogin(std::string providerId);
    Task<std::string> RemoveLinkedLogin(std::string providerId);
    // Not the one that the player plays by.
    bool AllowUnlinkLogin(std::string_view providerId) const;

private:
    template <class Reply>
    void Keep(const Reply& reply);
    Task<bool> IsLinked(std::string providerId);

    Inject<Corvane::Platform::Auth::AuthService> _auth;
    Inject<PlayerApi> _playerApi;
    Inject<Corvane::Platform::Auth::TokenProviderService> _tokens;
    LoginDetails _known;
};

}  // namespace Orvex
