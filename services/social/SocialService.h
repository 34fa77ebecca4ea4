#pragma once

#include "platform/plugin/AuthManager.h"
#include "services/social/ProxiedService.h"

namespace Orvex {

// The social service.
class SocialService : public ProxiedService {
public:
    // The player is banned there: whatever is asked of this object fails at once from then on.
    bool HasReceivedAccessDeniedError() const { return _isDenied; }

private:
    Task<Answer<std::string>> Exchange(uint32_t action, std::string request, bool unbatched) override;

    Inject<Corvane::Platform::Mimeo::AuthManager> _authManager;
    std::string _assignedHost;  // which the service wants to be asked at
    bool _isDenied = false;
};

}  // namespace Orvex
