/*
 * Drives coroutines and frees their frames. Resume runs a task until it waits or ends, and at its
 * end wakes the waiter; Drop ends it early and its waiter with it. An ended frame stays while a
 * TaskBase holds it, for the result or failure, until Release frees it.
 */
#include "engine/core/Task.h"

#include "engine/core/Log.h"

namespace Engine {

thread_local Owner* TaskPromise::homeless = nullptr;

namespace {

// Frames are recycled by size, so that starting a task allocates nothing in a steady state.
struct FramePool {
    static constexpr size_t kStep = 64, kClasses = 32;
    struct Free {
        Free* next;
    };
    std::array<Free*, kClasses> free{};
    ~FramePool() {
        for (Free* list : free)
            while (list) ::operator delete(std::exchange(list, list->next));
        free.fill(nullptr);
    }
};
thread_local FramePool frames;

#ifdef __SANITIZE_ADDRESS__
constexpr bool kRecycle = false;
#else
constexpr bool kRecycle = true;
#endif

}  // namespace

void* CoroutinePromise::operator new(size_t size) {
    // Rounds up to steps of 64: 100 bytes give index 2, a block of 128. Frames above 1984 bytes
    // bypass the pool.
    size_t index = (size + FramePool::kStep - 1) / FramePool::kStep;
    if (!kRecycle || index >= FramePool::kClasses) return ::operator new(size);
    if (auto* frame = frames.free[index]) {
        frames.free[index] = frame->next;
        return frame;
    }
    return ::operator new(index* FramePool::kStep);
}

void CoroutinePromise::operator delete(void* memory, size_t size) {
    size_t index = (size + FramePool::kStep - 1) / FramePool::kStep;
    if (!kRecycle || index >= FramePool::kClasses) return ::operator delete(memory);
    auto* frame = static_cast<FramePool::Free*>(memory);
    frame->next = frames.free[index];
    frames.free[index] = frame;
}

void TaskPromise::Resume() {
    if (_running) {  // woken while it is still going to sleep
        // Resuming a coroutine that is not yet suspended is undefined, so the wake is noted and
        // the loop below acts on it.
        _again = true;
        return;
    }
    _running = true;
    do {
        _again = false;
        _self.resume();
    } while (_again && !_ended && !_dropped);
    _running = false;

    if (_dropped) return Destroy();
    if (!_ended) return;
    Leave();
    // The waiter may release this task and so free this frame; nothing here is touched afterwards.
    if (auto* waiter = std::exchange(_awaitedBy, nullptr)) return waiter->Resume();
    if (!_task) {
        if (_failure) Log::Guard("a task failed", [&] { std::rethrow_exception(_failure); });
        _self.destroy();
    }
}

void TaskPromise::Drop() {
    Leave();
    _dropped = true;
    // A running frame cannot be destroyed under itself; Resume does it once the coroutine has
    // suspended.
    if (!_running) Destroy();
}

void TaskPromise::Destroy() {
    // Taken out first, because destroying the frame ends this promise too.
    auto* waiter = std::exchange(_awaitedBy, nullptr);
    if (_task) _task->_promise = nullptr;
    _self.destroy();
    if (waiter) waiter->Drop();
}

void TaskBase::AwaitBy(TaskPromise& waiter) {
    if (!_promise) return waiter.Drop();
    if (_promise->_awaitedBy) throw std::logic_error("a task can be awaited by one other only");
    _promise->_awaitedBy = &waiter;
    // A task with a different owner goes on when its waiter ends.
    _promise->_endsWithWaiter = !_promise->_owner || _promise->_owner == waiter._owner;
}

void TaskBase::Release() {
    auto* promise = std::exchange(_promise, nullptr);
    if (!promise) return;
    promise->_task = nullptr;
    if (promise->_ended && !promise->_running) {
        if (promise->_failure)
            Log::Guard("a task failed", [&] { std::rethrow_exception(promise->_failure); });
        promise->_self.destroy();
    } else if (std::exchange(promise->_awaitedBy, nullptr) && promise->_endsWithWaiter) {
        promise->Drop();
    }
}

}  // namespace Engine
