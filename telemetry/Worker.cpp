/*
 * Post and the destructor change the queue and the flag under _lock and then wake Run, which does
 * the work on its own thread, outside the lock.
 */
#include "telemetry/Worker.h"

#include <future>

#include "engine/core/Log.h"

namespace Corvane::Platform::Analytics::Telemetry {

Worker::Worker() : _thread([this] { Run(); }) {}

Worker::~Worker() {
    {
        std::scoped_lock hold(_lock);
        _ending = true;
    }
    _wake.notify_one();
    _thread.join();
}

void Worker::Post(std::function<void()> work) {
    {
        std::scoped_lock hold(_lock);
        _work.push_back(std::move(work));
    }
    _wake.notify_one();
}

// Must not be called from posted work: the thread would wait for itself.
void Worker::Finish() {
    std::promise<void> done;
    Post([&] { done.set_value(); });
    done.get_future().wait();
}

void Worker::Run() {
    for (std::vector<std::function<void()>> work;; work.clear()) {
        {
            std::unique_lock hold(_lock);
            _wake.wait(hold, [&] { return _ending || !_work.empty(); });
            // The end counts only once the queue is empty, so work still waiting is done first.
            if (_work.empty()) return;
            std::swap(work, _work);
        }
        for (const auto& next : work) Engine::Log::Guard("telemetry", next);
    }
}

}  // namespace Corvane::Platform::Analytics::Telemetry
