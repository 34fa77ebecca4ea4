#pragma once

#include "engine/core/Container.h"
#include "engine/net/Http.h"
#include "engine/text/DateTime.h"
#include "platform/auth/AuthProvider.h"

namespace Corvane::Platform::Auth {

struct AuthSettings;
class StoredSecrets;

// Kids' accounts: signs in over the provider's web interface and keeps the password, encrypted, so that the
// token can be renewed. A parent must have verified the account.
class SuperAwesomeAuthProvider : public AuthProvider {
public:
    SuperAwesomeAuthProvider()
        : AuthProvider("super_awesome", "SuperAwesome", "Initial SuperAwesome login failed: {0}") {}

    Task<std::string> Credentials() override;
    bool IsMinor() const override;

protected:
    Task<> SignIn(AuthProviderOptions options) override;
    void SignOut() override;

private:
    struct Account {
        std::string username, password, accessToken;
        DateTime expirationTime;
        bool isMinor = false;
    };
    struct AccessToken {
        std::string token;
        std::chrono::seconds lasts{};
    };

    Account Load() const;
    void Store(const Account& account) const;

    Task<std::string> GetToken(Account account);
    Task<> Renew(Account& account);
    // Takes the token over into the account if the player may play with it.
    bool Validate(const AccessToken& token, Account& account);

    Task<AccessToken> RequestToken(const Account& account, const std::string& credential);
    Task<AccessToken> RequestToken(HttpRequest request);
    // Ties the account to this game.
    Task<AccessToken> Authorize(const AccessToken& token, const Account& account);
    Task<> Activate(const AccessToken& token);

    Task<HttpReply> Send(HttpRequest request);
    HttpRequest TokenRequest(const std::string& credential) const;
    std::string ClientCredential() const;
    std::string RedirectAddress() const;
    [[noreturn]] void Fail(SuperAwesomeFailureReason reason);
    [[noreturn]] void Refuse(int status);

    Inject<AuthSettings> _settings;
    Inject<StoredSecrets> _secrets;
    Inject<Http> _http;
    std::vector<std::string> _requiredPermissions;
    SuperAwesomeFailureReason _lastFailureReason = SuperAwesomeFailureReason::Unknown;
};

}  // namespace Corvane::Platform::Auth
