/*
 * Turns the callbacks of RpcManager into futures of parsed replies. RpcHelper sends one action per
 * call and ties the cancelling of the future to the cancelling of the call; CancellableRpcGroup
 * remembers the open calls so that they can be cancelled together.
 */
#pragma once

#include "engine/core/Log.h"
#include "platform/plugin/RpcManager.h"
#include "platform/promises/CancellablePromise.h"
#include "runtime/messages/Message.h"

namespace Corvane::Platform::RpcExtensions {

struct FailedToParseRpcResponseException : std::runtime_error {
    FailedToParseRpcResponseException(int32_t rpcMethod, const std::type_info& responseType);
    int32_t RpcId;
    std::string RpcResponseType;
};

// Sends single actions of the platform, each with a future of its parsed reply.
class RpcHelper {
public:
    explicit RpcHelper(Mimeo::RpcManager& rpcManager) : _rpcManager(rpcManager) {}

    // Cancelling the future cancels the call.
    template <class Response, class Request>
    Promises::CancellableFuture<Response> SendRpc(
        int32_t rpcMethod, Request request, int32_t timeoutMs = Mimeo::RpcManager::DefaultTimeoutMs,
        int32_t retryDelayMs = Mimeo::RpcManager::DefaultRetryDelayMs) {
        const Promises::CancellablePromise<Response> promise;
        // The copy of the promise shares its state and keeps it alive even if the caller drops the
        // future.
        const auto onResponse = [promise, rpcMethod](const Mimeo::ActionResponse& reply) {
            Response response;
            if (reply.RpcStatus != Mimeo::RpcStatus::Success)
                promise.CompleteFailed(Failure(rpcMethod, reply));
            else if (!Orvex::ParseMessage(reply.Payload, response))
                promise.CompleteFailed(FailedToParseRpcResponseException(rpcMethod, typeid(Response)));
            else
                promise.CompleteSucceeded(std::move(response));
        };
        const int32_t rpcId =
            _rpcManager.Send({{rpcMethod, std::make_shared<const Request>(std::move(request)), onResponse}},
                             timeoutMs, retryDelayMs);
        // Registered after Send because it needs the id. The manager is held by reference and must
        // outlive any future that may still be cancelled.
        promise.OnCancelRequested([&rpcManager = _rpcManager, rpcId](const auto& cancelled) {
            rpcManager.Cancel(rpcId);
            // Ends the promise here, since a cancelled call gets no callback that would do it.
            cancelled.CompleteCancelled();
        });
        return promise.CreateFuture();
    }

private:
    // Leaves a line in the log.
    static Mimeo::RpcException Failure(int32_t rpcMethod, const Mimeo::ActionResponse& reply);

    Mimeo::RpcManager& _rpcManager;
};

// The calls that one owner has under way. Those still open when it ends are called off.
class CancellableRpcGroup {
public:
    explicit CancellableRpcGroup(RpcHelper& rpcHelper) : _rpcHelper(rpcHelper) {}
    ~CancellableRpcGroup() {
        Engine::Log::Guard("rpc", [this] { CancelAllRpcsInProgress(); });
    }

    // As RpcHelper::SendRpc.
    template <class Response, class... Arguments>
    Promises::Future<Response> SendRpc(Arguments&&... arguments) {
        const auto future = _rpcHelper.SendRpc<Response>(std::forward<Arguments>(arguments)...);
        const auto call = _rpcsInProgress.Add([future] { future.RequestCancel(); });
        // Comes after Add, since a call that has already ended runs this at once. It uses the
        // group, which is why the destructor cancels what is still open.
        future.OnCompleted([this, call] { _rpcsInProgress.Remove(call); });
        return future;
    }
    // Each cancellation completes its future, so entries are removed from the list while Run goes
    // through it.
    void CancelAllRpcsInProgress() { _rpcsInProgress.Run(); }

private:
    RpcHelper& _rpcHelper;
    Engine::HandlerList<> _rpcsInProgress;
};

}  // namespace Corvane::Platform::RpcExtensions
