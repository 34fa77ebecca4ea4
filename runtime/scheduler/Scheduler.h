#pragma once

#include "engine/core/Log.h"
#include "engine/core/Scoped.h"
#include "runtime/promises/Promise.h"
#include "runtime/scheduler/Routine.h"
#include "runtime/scheduler/ThreadPool.h"

namespace Corvane::Scheduler {

// Steps routines in three passes: with every frame, with every physics step and after the frame. The newest
// routine goes first.
class Scheduler : public Engine::Service {
public:
    ~Scheduler() override;

    // Runs the routine up to its first wait. With a context it ends when that is destroyed and pauses while
    // it is switched off; none, or one that is gone already, is as good as no context.
    ISchedulerPromise Run(Engine::Ref<Engine::Node> context, Routine routine,
                          SchedulerFlags flags = SchedulerFlags::NONE);
    ISchedulerPromise Run(Routine routine, SchedulerFlags flags = SchedulerFlags::NONE) {
        return Run(nullptr, std::move(routine), flags);
    }

    // From any thread: starts with the next frame. The routine must then be a free coroutine.
    ISchedulerPromise RunOnMainThread(Routine routine);
    ISchedulerPromise RunOnMainThread(std::function<void()> action);

    // From any thread: does the job away from the main thread. The promise ends on the main thread, with what
    // the job returns or with the text of its failure; a task can wait for it.
    template <class Job>
    auto RunOnBackgroundThread(Job job) {
        using Result = std::invoke_result_t<Job&>;
        using Promise =
            typename std::conditional_t<std::is_void_v<Result>, std::type_identity<Promises::Promise<>>,
                                        std::type_identity<Promises::Promise<Result>>>::type;
        Promise promise;
        auto work = [this, job = std::move(job), promise]() mutable {
            std::function<void(const Promise&)> end;
            try {
                if constexpr (std::is_void_v<Result>) {
                    job();
                    end = [](const Promise& promise) { promise.Complete(); };
                } else {
                    end = [value = job()](const Promise& promise) { promise.Complete(value); };
                }
            } catch (...) {
                end = [text = Engine::Log::CaughtText()](const Promise& promise) { promise.Error(text); };
            }
            RunOnMainThread([promise = std::move(promise), end = std::move(end)] { end(promise); });
        };
        if (Loop().workAtOnce)
            work();
        else
            _threads.Run(std::move(work));
        return promise;
    }

    // While it is on, marked routines pause.
    bool HighPerformanceMode() const { return _highPerformanceMode; }
    void SetHighPerformanceMode(bool on);
    // The handler hears of the present mode at once, then of every change.
    template <class Handler>
    void WhenHighPerformanceModeChanges(Engine::Owner& owner, Handler handler) {
        _modeHandlers.Add(owner, handler);
        if (_announcing)
            _newModeHandlers.Add(owner, std::move(handler));
        else
            handler(_highPerformanceMode);
    }

    // --- Ready-made routines
    ISchedulerPromise RunIn(Engine::Ref<Engine::Node> context, double delay, std::function<void()> action);
    ISchedulerPromise RunIn(double delay, std::function<void()> action) {
        return RunIn(nullptr, delay, std::move(action));
    }
    ISchedulerPromise RunNextFrame(Engine::Ref<Engine::Node> context, std::function<void()> action);
    ISchedulerPromise RunNextFrame(std::function<void()> action) {
        return RunNextFrame(nullptr, std::move(action));
    }
    // Until it is stopped.
    ISchedulerPromise RunEvery(Engine::Ref<Engine::Node> context, double frequency,
                               std::function<void()> action, bool callInstantly = false,
                               SchedulerFlags flags = SchedulerFlags::NONE);
    ISchedulerPromise RunEvery(double frequency, std::function<void()> action, bool callInstantly = false,
                               SchedulerFlags flags = SchedulerFlags::NONE) {
        return RunEvery(nullptr, frequency, std::move(action), callInstantly, flags);
    }
    // Calls the function in every frame with the part of the time that has passed, from 0 to exactly 1.
    ISchedulerPromise Animate(Engine::Ref<Engine::Node> context, double time,
                              std::function<void(float)> parametricFunc);
    ISchedulerPromise Animate(double time, std::function<void(float)> parametricFunc) {
        return Animate(nullptr, time, std::move(parametricFunc));
    }

    void OnUpdate() override { StepQueue(SchedulerQueue::PerFrame); }
    void OnFixedUpdate() override { StepQueue(SchedulerQueue::PhysicsStep); }
    void OnLateUpdate() override { StepQueue(SchedulerQueue::AfterFrame); }

private:
    struct Entry {
        double wakeTime;
        ISchedulerPromise routine;
    };

    ISchedulerPromise HandOver(ISchedulerPromise routine);
    void StepQueue(SchedulerQueue queue);
    // False when the routine has ended.
    bool Step(ActiveRoutine& routine);
    bool Pauses(const ActiveRoutine& routine) const;

    std::vector<Entry> _routines;  // the newest is the last
    bool _someEnded = false;

    std::mutex _handOverLock;
    std::vector<ISchedulerPromise> _handedOver, _arrived;

    bool _highPerformanceMode = false, _announcing = false;
    Engine::HandlerList<bool> _modeHandlers, _newModeHandlers;

    ThreadPool _threads;  // ends first
};
using IScheduler = Scheduler;

// Features keep a slot for each kind of animation, so that only one of a kind runs.
void PromiseStopper(ISchedulerPromise& slot);
void FireAndForgetPromiseRun(ISchedulerPromise& slot, Engine::Ref<Engine::Node> context, Scheduler& scheduler,
                             Routine routine);

}  // namespace Corvane::Scheduler
