#pragma once

#include "engine/core/Scoped.h"
#include "platform/plugin/RpcManager.h"

namespace Orvex {

using Corvane::Platform::Mimeo::ActionRequest;
using Corvane::Platform::Mimeo::RpcManager;

struct ProcessActionParams {
    int32_t RetryDelayMs = RpcManager::DefaultRetryDelayMs;  // or RpcManager::NoRetry
    int32_t TimeoutMs = RpcManager::DefaultTimeoutMs;
    std::optional<int> ExpectedResult;  // a refusal that the caller deals with: the player sees no error
};

// Sends calls to the game server in batches: three at once, or as many as there are 0.2 s after the first.
class OrvexRpcManager : public Service {
public:
    // A batch waits for its most patient call and is repeated only if all its calls may be.
    void AddAction(ActionRequest action, const ProcessActionParams& params);
    void OnUpdate() override;

private:
    void ProcessQueue();

    Inject<RpcManager> _rpcManager;
    std::vector<ActionRequest> _batch;
    ProcessActionParams _params;
    double _sendTime = 0;
};

}  // namespace Orvex
