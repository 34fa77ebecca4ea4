/*
 * Packs a batch of actions into flat arrays for the plugin and brings the answers back to the
 * handlers of the actions. Send files the requests under an id in _pending; an answer, a lost
 * call, a timeout and a cancellation all remove them through Take, so only the first of these gets
 * them. Receive then copies the plugin's record into an Answer, and Dispatch queues one
 * main-thread task per action. The lock covers _pending alone and is not held while handlers are
 * queued or the plugin is called.
 */
#include "platform/plugin/RpcManager.h"

#include <google/protobuf/message.h>

#include "platform/plugin/LogApi.h"
#include "platform/plugin/Tasks.h"

namespace Corvane::Platform::Mimeo {

namespace {

struct Group {
    explicit Group(int32_t rpcId) { std::snprintf(text, sizeof text, "RPC-%d", rpcId); }
    operator const char*() const { return text; }
    // Just large enough for the longest case: RPC- has 4 characters, -2147483648 has 11, and the
    // terminating zero makes 16.
    char text[16];
};

struct Answer {
    int32_t rpcId;
    RpcStatus status;
    std::vector<ActionRequest> requests;
    std::string bytes;
    // These point into bytes, so an Answer that has been filled must not be copied or moved; it is
    // shared by pointer instead.
    std::vector<std::string_view> payloads;
};

// Copies what the record holds; false when it makes no sense.
bool Read(const MarshallableRpcResponseEventParams& record, Answer& answer) {
    // Everything is checked before anything is copied, so on failure the answer has no payloads at
    // all rather than some of them.
    if (record.payloadCount < 0 || (record.payloadCount > 0 && !record.payloads)) return false;
    const std::span payloads(record.payloads, record.payloadCount);
    size_t size = 0;
    for (const auto& payload : payloads) {
        if (payload.size < 0 || (payload.size > 0 && !payload.array)) return false;
        size += payload.size;
    }
    // The exact total is reserved because a reallocation during the appends would leave the
    // earlier views dangling. Payloads of 3, 0 and 5 bytes reserve 8 and give views that start at
    // 0, 3 and 3; the empty one keeps its place so that later indexes still fit.
    answer.bytes.reserve(size);
    answer.payloads.reserve(payloads.size());
    for (const auto& payload : payloads) {
        const size_t start = answer.bytes.size();
        if (payload.size > 0) answer.bytes.append(static_cast<const char*>(payload.array), payload.size);
        answer.payloads.emplace_back(answer.bytes.data() + start, payload.size);
    }
    return true;
}

// Each action in a task of its own, so that a long batch does not hold up a frame. The last task takes the
// answer along: what the requests hold on to ends on the main thread.
void Dispatch(std::shared_ptr<const Answer> answer) {
    // Read up front, as the last round moves the answer away and the loop condition is evaluated
    // once more after that. The token below is copied out ahead of the move for the same reason.
    const size_t count = answer->requests.size();
    for (size_t i = 0; i < count; ++i) {
        auto token = answer->requests[i].CancelToken;
        const auto hand = [answer = i + 1 < count ? answer : std::move(answer), i] {
            const auto& [rpcId, status, requests, bytes, payloads] = *answer;
            if (!requests[i].OnResponse) return;
            LogApi::Guard(Group(rpcId), [&] {
                // An action without a payload of its own, as after a failed call, still gets its
                // response, with the status and an empty view.
                requests[i].OnResponse(
                    {rpcId, status, i < payloads.size() ? payloads[i] : std::string_view()});
            });
        };
        RunOnMain(hand, std::move(token));
    }
}

}  // namespace

RpcException::RpcException(int32_t rpcId, RpcStatus status)
    : std::runtime_error(Engine::Format(Engine::Culture::Invariant(), "RPC error ({0}): {1}", rpcId, status)),
      RpcId(rpcId),
      Status(status) {}

int32_t RpcManager::Send(std::vector<ActionRequest> requests, int32_t timeoutMs, int32_t retryDelayMs) {
    if (requests.empty()) {
        LogApi::Log(LogLevel::Error, "", "RPC : Cannot call Send with no requests!");
        return InvalidRpcId;
    }
    const auto count = static_cast<int32_t>(requests.size());
    // One block serves both arrays: with 3 actions, elements 0 to 2 are the methods and 3 to 5 the
    // sizes.
    std::vector<int32_t> numbers(2 * count);
    int32_t *methods = numbers.data(), *sizes = methods + count;
    size_t size = 0;
    for (int32_t i = 0; i < count; ++i) {
        const auto& token = requests[i].CancelToken;
        if (token && token->IsCancelled())
            LogApi::Log(LogLevel::Error, "", "Cancellation token is cancelled.");
        methods[i] = requests[i].Method;
        // ByteSizeLong also stores the sizes inside the message, and
        // SerializeWithCachedSizesToArray relies on them further down. The message must not change
        // between the two calls.
        const size_t bytes = requests[i].Payload ? requests[i].Payload->ByteSizeLong() : 0;
        sizes[i] = static_cast<int32_t>(bytes);
        size += bytes;
    }
    const auto bodies = std::make_unique_for_overwrite<uint8_t[]>(size);
    uint8_t* end = bodies.get();
    for (const ActionRequest& request : requests)
        if (request.Payload) end = request.Payload->SerializeWithCachedSizesToArray(end);

    int32_t rpcId = InvalidRpcId;
    _bindings.Call(&N2NativeBindings::N2ServerGenerateRpcId, &rpcId);
    bool known = false;
    if (rpcId != InvalidRpcId) {
        std::scoped_lock hold(_lock);
        // Filed before the plugin gets the batch, since an answer that came first would find
        // nothing to take. With the defaults the deadline is 3 * 10000 / 1000 = 30 seconds of
        // frame time from now. If the id is already in use, try_emplace leaves the requests
        // unmoved, so they can still be answered with a failure below.
        known = _pending.try_emplace(rpcId, std::move(requests), _now + patience * timeoutMs / 1000).second;
    }
    if (!known) {
        LogApi::Log(LogLevel::Error, "", "RPC : Invalid Id. The plugin may be malfunctioning.");
        Dispatch(
            std::make_shared<Answer>(Answer{InvalidRpcId, RpcStatus::DispatchError, std::move(requests)}));
        return InvalidRpcId;
    }

    void* handle = Receivers::Add([this, rpcId](const void* record) {
        Receive(rpcId, static_cast<const MarshallableRpcResponseEventParams*>(record));
    });
    const ApiError result =
        _bindings.Call(&N2NativeBindings::N2ServerSend, timeoutMs, retryDelayMs, count, methods, bodies.get(),
                       sizes, rpcId, handle, Receivers::Call, Receivers::Release);
    if (result != ApiError::Success) {
        Receivers::Release(handle);
        return InvalidRpcId;
    }
    LogApi::Log(LogLevel::Info, Group(rpcId), "Dispatching : num actions = {0}", count);
    return rpcId;
}

// Whoever comes first gets the requests and anyone later an empty list, which is how competing
// endings of one batch are settled.
RpcManager::Requests RpcManager::Take(int32_t rpcId) {
    std::scoped_lock hold(_lock);
    auto node = _pending.extract(rpcId);
    return node ? std::move(node.mapped().requests) : Requests();
}

void RpcManager::EndOverdue(double passed) {
    const double now = _now + passed;
    _now = now;
    // The search through all batches runs at most once per second of frame time, so a batch can
    // outlive its deadline by about that long.
    if (now < _nextLook) return;
    _nextLook = now + 1;
    // The ids are collected first because Receive locks the same mutex through Take, and
    // std::mutex cannot be locked twice by one thread.
    std::vector<int32_t> overdue;
    {
        std::scoped_lock hold(_lock);
        for (const auto& [rpcId, batch] : _pending)
            if (batch.deadline < now) overdue.push_back(rpcId);
    }
    for (int32_t rpcId : overdue) Receive(rpcId, nullptr);
}

void RpcManager::Cancel(int32_t rpcId) {
    LogApi::Log(LogLevel::Info, Group(rpcId), "Cancelled");
    // The returned requests are dropped on the spot; an answer that arrives afterwards finds none
    // and is ignored.
    Take(rpcId);
}

void RpcManager::Receive(int32_t rpcId, const MarshallableRpcResponseEventParams* record) {
    // DispatchError stands unless a record replaces it, so a batch that is overdue or given up
    // reports that status.
    auto answer = std::make_shared<Answer>(Answer{rpcId, RpcStatus::DispatchError, Take(rpcId)});
    const size_t asked = answer->requests.size();
    if (asked == 0) return;
    if (record) {  // else the plugin gave the batch up
        answer->status = record->status;
        if (!Read(*record, *answer)) answer->status = RpcStatus::BadResponse;
    }
    const size_t given = answer->payloads.size();
    LogApi::Log(LogLevel::Info, Group(rpcId), "Recv : sts = {0} num responses = {1}", answer->status, given);
    // No payloads at all is not reported as partial, since a failed call may bring none. Surplus
    // payloads are ignored, and missing ones reach their handlers as empty views.
    if (given != 0 && given != asked)
        LogApi::Log(LogLevel::Error, Group(rpcId), "Unexpected partial responses {0} vs {1}", asked, given);
    Dispatch(std::move(answer));
}

void RpcManager::SetDebugInfo(const google::protobuf::Message* info) {
    // Null becomes a size of 0.
    const std::string bytes = info ? info->SerializeAsString() : "";
    _bindings.Call(&N2NativeBindings::N2ServerSetDebugInfo, bytes.data(), static_cast<int32_t>(bytes.size()));
}

}  // namespace Corvane::Platform::Mimeo
