/*
 * Keeps one queue of main-thread work for the whole process, which RunOnMain fills and
 * ProcessOnMain drains within a time limit. A token is looked at when its work's turn comes, so
 * called-off work stays in the queue until then.
 */
#include "platform/plugin/Tasks.h"

#include "engine/core/FrameLoop.h"

namespace Corvane::Platform::Mimeo {

namespace {
Engine::MainThreadQueue& Queue() {
    static Engine::MainThreadQueue queue;
    return queue;
}
}  // namespace

void CancellationToken::Cancel() {
    // The handlers are taken out under the lock but called without it, so that one may use the
    // token again without a deadlock. A second Cancel finds the list empty.
    std::vector<std::function<void()>> handlers;
    {
        std::scoped_lock hold(_lock);
        _cancelled = true;
        std::swap(handlers, _onCancelling);
    }
    for (const auto& handler : handlers) handler();
}

void CancellationToken::OnCancelling(std::function<void()> handler) {
    {
        std::scoped_lock hold(_lock);
        // Checked under the lock that Cancel holds, so a handler is either in the list before the
        // swap or called below, and none is lost.
        if (!_cancelled) return _onCancelling.push_back(std::move(handler));
    }
    handler();
}

void RunOnMain(std::function<void()> work, std::shared_ptr<const CancellationToken> token) {
    if (token)
        work = [work = std::move(work), token = std::move(token)] {
            if (!token->IsCancelled()) work();
        };
    Queue().Post(std::move(work));
}
size_t ProcessOnMain(double seconds) {
    using SteadyClock = std::chrono::steady_clock;
    const auto end = SteadyClock::now() + std::chrono::duration<double>(seconds);
    size_t left;
    do {  // also what the work posts
        left = Queue().Run(std::chrono::duration<double>(end - SteadyClock::now()).count());
    } while (left > 0 && SteadyClock::now() < end);
    return left;
}
void DiscardMainTasks() { Queue().Clear(); }

}  // namespace Corvane::Platform::Mimeo
