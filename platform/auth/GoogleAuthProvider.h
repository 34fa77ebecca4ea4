#pragma once

#include "engine/core/Container.h"
#include "platform/auth/AuthProvider.h"
#include "platform/auth/SignInClients.h"

namespace Corvane::Platform::Auth {

struct AuthSettings;

class GoogleAuthProvider : public AuthProvider {
public:
    GoogleAuthProvider() : AuthProvider("google", "Google", "Google login failed: {0}") {}

    std::string AccountName() const override { return _user.Email; }
    Task<std::string> Credentials() override;

protected:
    Task<> SignIn(AuthProviderOptions options) override;
    Task<> SignInAgain() override;
    void SignOut() override;

private:
    IGoogleSignIn& Configured();
    void Accept(GoogleSignInReply reply);
    bool IsTokenValid() const;

    Inject<AuthSettings> _settings;
    Inject<IGoogleSignIn> _google;
    GoogleSignInReply _user;  // only as long as the game runs; the library remembers who it was
};

// Signs out whoever is signed in with Google on this device, whatever they play by.
void ClearGoogleAuth(Container& scope);

}  // namespace Corvane::Platform::Auth
