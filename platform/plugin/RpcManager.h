#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/plugin/Bindings.h"

namespace google::protobuf {
class Message;
}

namespace Corvane::Platform::Mimeo {

class CancellationToken;

// The server's answer to one action. The payload is gone after the call.
struct ActionResponse {
    int32_t RpcId;
    Mimeo::RpcStatus RpcStatus;
    std::string_view Payload;
};

// One action for the game server. OnResponse is called exactly once, on the main thread, unless the call is
// cancelled.
struct ActionRequest {
    int32_t Method;
    std::shared_ptr<const google::protobuf::Message> Payload;
    std::function<void(const ActionResponse&)> OnResponse;
    std::shared_ptr<const CancellationToken> CancelToken = nullptr;
};

struct RpcException : std::runtime_error {
    RpcException(int32_t rpcId, RpcStatus status);
    int32_t RpcId;
    RpcStatus Status;
};

// Sends batches of actions to the game server, and hands every action its answer.
class RpcManager {
public:
    static constexpr int32_t DefaultTimeoutMs = 10000;
    static constexpr int32_t DefaultRetryDelayMs = 1000;
    static constexpr int32_t NoRetry = -1;
    static constexpr int32_t InvalidRpcId = 0;

    // The plugin itself ends calls that take too long. Should it lose one, that call fails here after so many
    // times its time-out.
    double patience = 3;

    explicit RpcManager(const Bindings& bindings) : _bindings(bindings) {}

    // The id of the batch, or InvalidRpcId when it could not be sent; its actions are then answered with a
    // failure.
    int32_t Send(std::vector<ActionRequest> requests, int32_t timeoutMs = DefaultTimeoutMs,
                 int32_t retryDelayMs = DefaultRetryDelayMs);
    // Its handlers are not called any more.
    void Cancel(int32_t rpcId);
    // Ends what the plugin has kept silent about. Every frame, with the seconds it took: time in which the
    // game stood still does not count, for the plugin may have done so too.
    void EndOverdue(double passed);
    // Sent along with every later batch; null for none.
    void SetDebugInfo(const google::protobuf::Message* info);

private:
    using Requests = std::vector<ActionRequest>;
    struct Batch {
        Requests requests;
        double deadline;
    };

    void Receive(int32_t rpcId, const MarshallableRpcResponseEventParams* record);
    // The requests of a batch that nobody has answered or cancelled yet.
    Requests Take(int32_t rpcId);

    const Bindings& _bindings;
    std::mutex _lock;
    std::unordered_map<int32_t, Batch> _pending;
    std::atomic<double> _now = 0;  // seconds of frames so far
    double _nextLook = 0;
};

}  // namespace Corvane::Platform::Mimeo
