#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace Corvane::Platform::Analytics::Telemetry {

// Does one thing after the other on a thread of its own. Its end waits until all is done.
class Worker {
public:
    Worker();
    ~Worker();

    void Post(std::function<void()> work);  // from any thread
    // Until everything that was posted before is done.
    void Finish();

private:
    void Run();

    std::mutex _lock;
    std::condition_variable _wake;
    std::vector<std::function<void()>> _work;
    bool _ending = false;
    std::thread _thread;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
