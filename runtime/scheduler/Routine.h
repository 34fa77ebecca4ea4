#pragma once

#include <atomic>
#include <functional>

#include "engine/core/HandlerList.h"
#include "engine/core/Task.h"

namespace Engine {
class Node;
}

// For those who are handed a scheduler or one of its promises. The game's own code waits in an Engine::Task.
namespace Corvane::Scheduler {

struct ActiveRoutine;

// The pass in which a routine goes on.
enum class SchedulerQueue { PerFrame, PhysicsStep, AfterFrame };

enum class SchedulerFlags : uint32_t {
    NONE = 0,
    PAUSE_IN_HIGH_PERFORMANCE_MODE = 1,
    // Without these two it pauses while its context itself is switched off.
    DO_NOT_PAUSE_WITH_CONTEXT = 2,
    PAUSE_WHEN_CONTEXT_INACTIVE_IN_HIERARCHY = 4,
};
constexpr SchedulerFlags operator|(SchedulerFlags a, SchedulerFlags b) {
    return static_cast<SchedulerFlags>(static_cast<uint32_t>(a) | static_cast<uint32_t>(b));
}
constexpr bool operator&(SchedulerFlags a, SchedulerFlags b) {
    return (static_cast<uint32_t>(a) & static_cast<uint32_t>(b)) != 0;
}

// Steps that must all run: the first failure is raised at the end.
class Attempts {
public:
    template <class Step>
    void operator()(Step&& step) {
        try {
            step();
        } catch (...) {
            if (!_failure) _failure = std::current_exception();
        }
    }
    void Raise() const {
        if (_failure) std::rethrow_exception(_failure);
    }

private:
    std::exception_ptr _failure;
};

// Follows a routine and ends it. Copies follow the same one; an empty one counts as finished. For the main
// thread.
class ISchedulerPromise {
public:
    ISchedulerPromise() = default;
    explicit ISchedulerPromise(std::unique_ptr<ActiveRoutine> routine);
    ISchedulerPromise(const ISchedulerPromise& other);
    ISchedulerPromise(ISchedulerPromise&& other) noexcept
        : _routine(std::exchange(other._routine, nullptr)) {}
    ISchedulerPromise& operator=(ISchedulerPromise other) noexcept {
        std::swap(_routine, other._routine);
        return *this;
    }
    ~ISchedulerPromise();

    void Stop() const;    // ends it as a success
    void Cancel() const;  // only its Finally() handlers hear of it

    // A handler that comes too late runs at once. With an owner in front it ends with that:
    // `Then(*this, &Screen::OnShown)`.
    template <class... Handler>
    const ISchedulerPromise& Then(Handler&&... handler) const;
    // Handlers take a std::exception_ptr or nothing. A failure that nobody hears becomes a line in the log.
    template <class... Handler>
    const ISchedulerPromise& Error(Handler&&... handler) const;
    template <class... Handler>
    const ISchedulerPromise& Finally(Handler&&... handler) const;

    bool HasFinished() const;
    bool Completed() const;  // finished, but not cancelled

    explicit operator bool() const { return _routine; }

private:
    friend struct ActiveRoutine;
    friend class Scheduler;
    ActiveRoutine* _routine = nullptr;
};

// What a routine waits for: `co_await Schedule::Wait(0.5);`
struct Schedule {
    Schedule(SchedulerQueue queue = SchedulerQueue::PerFrame) : Queue(queue) {}
    // Another routine. It is cancelled when the waiting one ends before it.
    Schedule(ISchedulerPromise awaited) : Awaited(std::move(awaited)) {}

    static const Schedule NextFrame, NextPhysicsStep, NextAfterFrame;
    static Schedule Wait(double seconds) { return Func(seconds, {}); }
    // After that many seconds of game time, until the condition holds.
    static Schedule Func(double sleepFor, std::function<bool()> resumeFunc,
                         SchedulerQueue queue = SchedulerQueue::PerFrame) {
        Schedule schedule(queue);
        schedule.SleepFor = sleepFor;
        schedule.Resume = std::move(resumeFunc);
        return schedule;
    }
    static Schedule Func(std::function<bool()> resumeFunc) { return Func(0, std::move(resumeFunc)); }
    template <class Completable>
    static Schedule WaitOn(Completable completable) {
        return Func([completable = std::move(completable)] { return completable.Completed(); });
    }

    double SleepFor = 0;
    std::function<bool()> Resume;
    SchedulerQueue Queue = SchedulerQueue::PerFrame;
    ISchedulerPromise Awaited;
};
inline const Schedule Schedule::NextFrame, Schedule::NextPhysicsStep(SchedulerQueue::PhysicsStep),
    Schedule::NextAfterFrame(SchedulerQueue::AfterFrame);

// A coroutine that waits for schedules. It starts when a scheduler runs it. A member coroutine ends with its
// object.
class Routine {
public:
    struct promise_type : Engine::CoroutinePromise {
        using CoroutinePromise::CoroutinePromise;
        Routine get_return_object() { return Routine(*this); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always await_transform(Schedule schedule) {
            routine->schedule = std::move(schedule);
            return {};
        }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }
        void OnOwnerEnded() override { routine->Drop(); }

        Routine* routine = nullptr;
        std::exception_ptr failure;
    };

    Routine() = default;
    Routine(Routine&& other) noexcept { *this = std::move(other); }
    Routine& operator=(Routine&& other) noexcept;
    ~Routine() { Drop(); }

    bool Alive() const { return static_cast<bool>(_self); }
    // Runs it to its next wait; false when it has ended. Raises what it raises.
    bool Advance();
    // Ends it where it waits.
    void Drop();

    Schedule schedule;

private:
    using Handle = std::coroutine_handle<promise_type>;
    explicit Routine(promise_type& promise) : _self(Handle::from_promise(promise)) { promise.routine = this; }

    Handle _self;
    bool _running = false;
};

// A routine that was given to a scheduler.
struct ActiveRoutine {
    enum State { Running, Succeeded, Failed, Cancelled };

    void Finish(State end);
    void Clear();  // for the next routine
    template <class... Args, class... Handler>
    void Add(Engine::HandlerList<Args...>& list, bool happened, Handler&&... handler) {
        if (state == Running) {
            list.Add(std::forward<Handler>(handler)...);
        } else if (happened) {
            Engine::HandlerList<Args...> late;
            late.Add(std::forward<Handler>(handler)...);
            if constexpr (sizeof...(Args) == 0)
                late.Run();
            else
                late.Run(failure);
        }
    }
    SchedulerQueue Queue() const;
    bool Resumes();

    std::atomic<int> references = 0;
    State state = Running;
    SchedulerFlags flags = SchedulerFlags::NONE;
    bool hasContext = false;
    bool shouldResume = false;  // somebody who awaits this one has seen its end
    double wakeTime = 0;
    Engine::Ref<Engine::Node> context;
    Routine routine;
    std::function<void()> action;  // from another thread; becomes the routine on the main thread
    std::exception_ptr failure;
    Engine::HandlerList<> then, fin;
    Engine::HandlerList<std::exception_ptr> error;
};

template <class... Handler>
const ISchedulerPromise& ISchedulerPromise::Then(Handler&&... handler) const {
    _routine->Add(_routine->then, _routine->state == ActiveRoutine::Succeeded,
                  std::forward<Handler>(handler)...);
    return *this;
}
template <class... Handler>
const ISchedulerPromise& ISchedulerPromise::Error(Handler&&... handler) const {
    _routine->Add(_routine->error, _routine->state == ActiveRoutine::Failed,
                  std::forward<Handler>(handler)...);
    return *this;
}
template <class... Handler>
const ISchedulerPromise& ISchedulerPromise::Finally(Handler&&... handler) const {
    _routine->Add(_routine->fin, true, std::forward<Handler>(handler)...);
    return *this;
}

}  // namespace Corvane::Scheduler
