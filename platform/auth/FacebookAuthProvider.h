#pragma once

#include "engine/core/Container.h"
#include "platform/auth/AuthProvider.h"
#include "platform/auth/SignInClients.h"

namespace Corvane::Platform::Auth {

// Who is signed in, and with which token, is kept by the library.
class FacebookAuthProvider : public AuthProvider {
public:
    FacebookAuthProvider() : AuthProvider("facebook", "Facebook", "Initial Facebook login failed: {0}") {}

    Task<std::string> Credentials() override;

protected:
    Task<> SignIn(AuthProviderOptions options) override;
    Task<> SignInAgain() override;
    void SignOut() override;

private:
    Task<> Initialize();
    Task<> LogIn();

    Inject<IFacebook> _facebook;
};

}  // namespace Corvane::Platform::Auth
