/*
 * Jobs wait in one queue under one lock; each Run adds a thread until there are four, and the
 * threads stay to take further jobs.
 */
#include "runtime/scheduler/ThreadPool.h"

#include "engine/core/Log.h"

namespace Corvane::Scheduler {

ThreadPool::~ThreadPool() {
    for (std::jthread& thread : _threads) thread.request_stop();
}

void ThreadPool::Run(std::function<void()> job) {
    static constexpr size_t kThreads = 4;
    std::scoped_lock hold(_lock);
    _jobs.push_back(std::move(job));
    if (_threads.size() < kThreads)
        _threads.emplace_back([this](std::stop_token stop) { Work(std::move(stop)); });
    _wake.notify_one();
}

void ThreadPool::Work(std::stop_token stop) {
    std::unique_lock hold(_lock);
    while (_wake.wait(hold, stop, [&] { return !_jobs.empty(); }) && !stop.stop_requested()) {
        auto job = std::move(_jobs.front());
        _jobs.pop_front();
        hold.unlock();
        Engine::Log::Guard("a background job", job);
        // Destroys what the job holds while the lock is free, because a destructor in there may
        // call Run, which takes it.
        job = nullptr;
        hold.lock();
    }
}

}  // namespace Corvane::Scheduler
