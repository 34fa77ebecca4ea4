#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/plugin/AuthManager.h"

namespace Corvane::Platform::Auth {

using Mimeo::AuthEvent;

NAMED_ENUM(SuperAwesomeFailureReason, int32_t, Unknown, InvalidPermissions, ServerUnreachable,
           InvalidUsernamePassword)

// How a login ended.
struct AuthResult {
    AuthEvent AuthStatus = AuthEvent::Undefined;
    bool WasCanceled = false;
    std::optional<SuperAwesomeFailureReason> AuthProviderResponse;  // what a kids' account was refused for
};

// What the player has typed in. Only kids' accounts need it.
struct AuthProviderOptions {
    AuthProviderOptions() = default;
    AuthProviderOptions(std::string username, std::string password,
                        std::vector<std::string> requiredPermissions = {})
        : Username(std::move(username)),
          Password(std::move(password)),
          RequiredPermissions(std::move(requiredPermissions)) {}

    std::string Username, Password;
    std::vector<std::string> RequiredPermissions;
};

struct AuthSessionOptions {
    bool AllowNewUserAuth = true;  // whether the server may make an account for somebody it does not know
};

}  // namespace Corvane::Platform::Auth
