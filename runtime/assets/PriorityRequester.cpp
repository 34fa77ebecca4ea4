/*
 * Each change of the list ends in EnableNext, which picks the winner afresh and, if it differs
 * from the holder, switches the old one off before the new one on.
 */
#include "runtime/assets/PriorityRequester.h"

#include <algorithm>

namespace Orvex {

PriorityRequester::Request PriorityRequester::QueueRequest(Request request) {
    if (std::ranges::find(_requests, request) == _requests.end()) _requests.push_back(request);
    EnableNext();
    return request;
}

void PriorityRequester::RemoveRequest(const Request& request) {
    const Request removed = request;  // may be a reference into the list
    // Emptied before EnableNext, so a removed holder loses its IsActive flag there without a
    // callback.
    if (std::erase(_requests, removed)) removed->EnableCallback = removed->DisableCallback = nullptr;
    EnableNext();
}

void PriorityRequester::Postpone() {
    const auto current = std::ranges::find(_requests, _current);
    if (current == _requests.end()) return;
    // With A5, B5, C1 and A in front, the list becomes B5, C1, A5; max_element returns the first
    // of equals, so B wins.
    std::rotate(current, current + 1, _requests.end());
    EnableNext();
}

void PriorityRequester::EnableNext() {
    const auto next = std::ranges::max_element(_requests, {}, &PriorityRequest::Priority);
    const Request winner = next == _requests.end() ? nullptr : *next;
    const Request loser = std::exchange(_current, winner);
    if (winner == loser) return;
    // Copies, because a callback may remove its own request.
    const auto activate = [](const Request& request, bool active, std::function<void()> callback) {
        request->IsActive = active;
        if (callback) callback();
    };
    if (loser && loser->IsActive) activate(loser, false, loser->DisableCallback);
    // The loser's callback may have queued or removed requests and so changed _current; then this
    // winner is outdated.
    if (winner && winner == _current) activate(winner, true, winner->EnableCallback);
}

}  // namespace Orvex
