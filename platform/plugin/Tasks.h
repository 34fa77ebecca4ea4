#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace Corvane::Platform::Mimeo {

// Calls off the work and the server calls that it was given to. From any thread.
class CancellationToken {
public:
    bool IsCancelled() const { return _cancelled; }
    void Cancel();
    // The handler is called by whoever cancels; at once when that has happened.
    void OnCancelling(std::function<void()> handler);

private:
    std::atomic<bool> _cancelled = false;
    std::mutex _lock;
    std::vector<std::function<void()>> _onCancelling;
};

// Work for the main thread, from any thread. It is done in the order of the calls, some of it in every frame,
// but not while the application is paused.
void RunOnMain(std::function<void()> work, std::shared_ptr<const CancellationToken> token = nullptr);

// For the plugin's frame: runs waiting work for at most that long and tells how much is left.
size_t ProcessOnMain(double seconds);
// For the plugin's end: what still waits is dropped.
void DiscardMainTasks();

}  // namespace Corvane::Platform::Mimeo
