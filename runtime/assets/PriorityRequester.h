#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace Orvex {

// Several parties want one thing: the request with the highest priority has it, the earliest among equals.
class PriorityRequester {
public:
    struct PriorityRequest {
        PriorityRequest(int priority, std::function<void()> enableCallback,
                        std::function<void()> disableCallback)
            : Priority(priority),
              EnableCallback(std::move(enableCallback)),
              DisableCallback(std::move(disableCallback)) {}

        int Priority;
        bool IsActive = false;
        std::function<void()> EnableCallback, DisableCallback;
    };
    using Request = std::shared_ptr<PriorityRequest>;

    // A request that is queued already keeps its place.
    Request QueueRequest(Request request);
    // Its callbacks do not run any more.
    void RemoveRequest(const Request& request);
    // Who has it now stands behind all of the same priority.
    void Postpone();

    const std::vector<Request>& Requests() const { return _requests; }
    const Request& CurrentRequest() const { return _current; }

private:
    void EnableNext();

    std::vector<Request> _requests;
    Request _current;
};

}  // namespace Orvex
