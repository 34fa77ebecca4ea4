#pragma once

#include "platform/plugin/AuthManager.h"
#include "services/social/ProxiedService.h"

namespace Orvex {

// The social service, as all of the maker's games ask it.
class SocialService : public ProxiedService {
public:
    // The player is banned there: whatever is asked of this object fails at once from then on.
    bool HasReceivedAccessDeniedError() const { return _isDenied; }
    // A ban may have ended.
    void AskAnew() { _isDenied = false; }

protected:
    Task<Answer<std::string>> Exchange(uint32_t action, std::string request, bool unbatched) override;

    std::string _host;  // where it wants to be asked; it says so with its answers

private:
    bool _isDenied = false;
};

// As this game asks it: always at its own server, and again after a ban.
class GameSocialService : public SocialService {
    Task<Answer<std::string>> Exchange(uint32_t action, std::string request, bool unbatched) override;

    Inject<Corvane::Platform::Mimeo::AuthManager> _authManager;
};

}  // namespace Orvex
