#pragma once

#include "engine/core/Scoped.h"
#include "platform/plugin/RpcManager.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

using Corvane::Platform::Mimeo::ActionRequest;
using Corvane::Platform::Mimeo::RpcManager;

// Often written inside a co_await, where GCC 12 destroys it twice: it holds nothing that minds.
struct ProcessActionParams {
    int32_t RetryDelayMs = RpcManager::DefaultRetryDelayMs;  // or RpcManager::NoRetry
    int32_t TimeoutMs = RpcManager::DefaultTimeoutMs;
    // Whether the caller deals with that refusal: the player sees no error then.
    ReplyTest IgnoreErrorMessage;
    bool Unbatched = false;  // sent at once and alone; nobody but the caller hears how it went
    const char* Label = "";  // for the log, in place of the method's name
};
static_assert(std::is_trivially_destructible_v<ProcessActionParams>);

NAMED_ENUM(OrvexRpcState, int32_t, Unassigned, Populating, Queued, QueueRetry, Sent, Failed, Succeeded)

// Calls that travel together.
struct OrvexRpc {
    int32_t PayloadId = -1;
    OrvexRpcState State = OrvexRpcState::Populating;
    int32_t Successes = 0, Failures = 0;
    std::vector<ActionRequest> RequestQueue;  // until they are sent
    std::vector<int32_t> Methods;
    ProcessActionParams ActionParams;

    bool PayloadComplete() const { return !Methods.empty() && Successes + Failures == int(Methods.size()); }
    bool PayloadCompleteSuccess() const { return PayloadComplete() && Failures == 0; }
};

// Sends calls to the game server in batches: three at once, or as many as there are 0.2 s after the first.
class OrvexRpcManager : public Service {
public:
    // A batch waits for its most patient call. What may not be repeated never travels with what may.
    void AddAction(ActionRequest action, const ProcessActionParams& params);
    // A call of that batch has succeeded or ended otherwise.
    void CountReply(int32_t payloadId, OrvexRpcState outcome);
    void OnUpdate() override;

    // Those under way and, for a moment, those that have ended.
    const std::vector<OrvexRpc>& BatchQueue() const { return _batchQueue; }

private:
    void ProcessQueue(OrvexRpc& batch);

    Inject<RpcManager> _rpcManager;
    std::vector<OrvexRpc> _batchQueue;
    double _processDelay = -1;  // idle while negative
};

}  // namespace Orvex
