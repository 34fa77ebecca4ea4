#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/text/DateTime.h"

// The client libraries of identity providers, as far as the game calls them. Main thread.
namespace Corvane::Platform::Auth {

struct SignInReply {
    bool Canceled = false;
    std::string Error;
};

struct GoogleSignInReply : SignInReply {
    std::string Email, IdToken;
};

struct GoogleSignInConfiguration {
    std::string WebClientId;
    bool RequestIdToken = true, RequestEmail = true;
    std::vector<std::string> AdditionalScopes{"openid"};
};

class IGoogleSignIn {
public:
    virtual ~IGoogleSignIn() = default;
    virtual void SetConfiguration(const GoogleSignInConfiguration& configuration) = 0;
    virtual Task<GoogleSignInReply> SignIn() = 0;
    // Without showing anything, for an account that is known.
    virtual Task<GoogleSignInReply> SignInSilently() = 0;
    virtual void SignOut() = 0;
};

struct FacebookAccessToken {
    std::string TokenString;
    DateTime ExpirationTime;
};

class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual bool IsInitialized() const = 0;
    virtual Task<> Init() = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual Task<SignInReply> LogInWithReadPermissions(std::vector<std::string> permissions) = 0;
    virtual Task<SignInReply> RefreshCurrentAccessToken() = 0;
    virtual std::optional<FacebookAccessToken> CurrentAccessToken() const = 0;
    virtual void LogOut() = 0;
};

}  // namespace Corvane::Platform::Auth
