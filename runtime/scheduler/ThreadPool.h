#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Corvane::Scheduler {

// Does jobs side by side, away from the main thread. Its end waits for those that run and drops the others.
class ThreadPool {
public:
    ~ThreadPool();
    void Run(std::function<void()> job);  // from any thread

private:
    void Work(std::stop_token stop);

    std::mutex _lock;
    std::condition_variable_any _wake;
    std::deque<std::function<void()>> _jobs;
    std::vector<std::jthread> _threads;
};

}  // namespace Corvane::Scheduler
