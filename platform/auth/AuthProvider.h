#pragma once

#include <nlohmann/json_fwd.hpp>
#include <stdexcept>

#include "engine/core/Task.h"
#include "engine/data/InsertionMap.h"
#include "platform/auth/AuthResult.h"

namespace Corvane::Platform::Auth {

// What a provider raises when somebody can't be signed in. The message names no account.
struct SignInFailure : std::runtime_error {
    explicit SignInFailure(const std::string& message, bool wasCanceled = false,
                           std::optional<SuperAwesomeFailureReason> response = {})
        : std::runtime_error(message), WasCanceled(wasCanceled), Response(response) {}
    bool WasCanceled;
    std::optional<SuperAwesomeFailureReason> Response;
};

// Signs the player in with one identity provider and answers for the player from then on: the session asks it
// for credentials whenever it needs them. Main thread.
class AuthProvider : public Mimeo::IAuthSource {
public:
    // `loginFailed` is a line for the log with a place for the reason.
    AuthProvider(std::string id, std::string name, std::string loginFailed);
    ~AuthProvider() override { _answering.Stop(); }

    const std::string& Id() const { return _id; }
    const std::string& Name() const { return _name; }

    // The player signs in anew, whoever was signed in before.
    Task<AuthResult> Login(AuthProviderOptions options);
    // Goes on with whoever signed in last.
    Task<AuthResult> LoginWithCachedCredentials();

    // The token message of whoever is signed in, renewed if need be. Raises a failure without one.
    virtual Task<std::string> Credentials() = 0;
    virtual bool IsMinor() const { return false; }

    std::string AuthenticationProviderId() const override { return _id; }
    std::string AccountName() const override { return {}; }
    void GetCredentials(Callback callback) override;
    void ClearCredentials() override;

protected:
    // Tokens are renewed that long before they expire.
    static constexpr std::chrono::minutes kRefreshMargin{5};

    virtual Task<> SignIn(AuthProviderOptions options) = 0;
    virtual Task<> SignInAgain() { co_return; }
    virtual void SignOut() = 0;

    // What a web token says, without a look at its signature: that is the server's business. Empty when that
    // is no object, and none for what is no web token.
    std::optional<nlohmann::json> ReadClaims(std::string_view token) const;

private:
    Task<AuthResult> Outcome(Task<> signIn);
    Task<> Answer(Callback callback);

    const std::string _id, _name, _loginFailed;
    Task<> _answering;
};

// Providers by id, in the order of their registration.
class AuthProviders {
public:
    explicit AuthProviders(std::string kind) : _kind(std::move(kind)) {}

    // Ends at the first one whose id is taken.
    void Register(const std::vector<std::shared_ptr<AuthProvider>>& providers);
    // Null after a line in the log.
    std::shared_ptr<AuthProvider> Find(const std::string& id) const;
    std::string NotFound(const std::string& id) const { return _kind + " not found: " + id; }
    std::vector<std::string> Ids() const;

private:
    std::string _kind;
    InsertionMap<std::string, std::shared_ptr<AuthProvider>> _providers;
};

}  // namespace Corvane::Platform::Auth
