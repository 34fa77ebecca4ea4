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
    // the job returns or with the text of its failure; a task can wait for it. Any thread may add handlers.
    template <class Job>
    auto RunOnBackgroundThread(Job job) {
        using Result = std::invoke_result_t<Job&>;
        using Promise =
            typename std::conditional_t<std::is_void_v<Result>, std::type_identity<Promises::Promise<>>,
                                        std::type_identity<Promises::Promise<Result>>>::type;
        const Promise promise = Promise::ForThreads();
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
    // The handler hears of the present mode at once, then of every change, until its owner ends or it is
    // removed. It is anything callable, or a member function of the owner, which never hears twice. What a
    // handler adds or removes counts once all have heard.
    template <class Owner, class Handler>
    Engine::HandlerId WhenHighPerformanceModeChanges(Owner& owner, Handler handler) {
        if constexpr (std::is_member_function_pointer_v<Handler>) {
            const auto* bytes = reinterpret_cast<const char*>(&handler);
            return AddModeHandler({owner,
                                   [&owner, handler](bool on) { std::invoke(handler, owner, on); },
                                   {bytes, sizeof handler}});
        } else {
            return AddModeHandler({owner, std::move(handler), {}});
        }
    }
    void RemoveModeHandler(Engine::HandlerId id);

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

    struct ModeHandler {
        Engine::Ref<Engine::Owner> owner;
        std::function<void(bool)> call;
        std::string method;  // tells the owner's functions apart
        Engine::HandlerId id = 0;
    };
    Engine::HandlerId AddModeHandler(ModeHandler handler);

    std::vector<Entry> _routines;  // the newest is the last
    bool _someEnded = false;

    std::mutex _handOverLock;
    std::vector<ISchedulerPromise> _handedOver, _arrived;

    bool _highPerformanceMode = false;
    int _announcing = 0;
    std::vector<ModeHandler> _modeHandlers;
    std::deque<std::function<void()>> _modeHandlerChanges;  // once all have heard
    Engine::HandlerId _lastModeHandler = 0;

    ThreadPool _threads;  // ends first
};
using IScheduler = Scheduler;

// The ready-made routines for whoever runs them: a scheduler, with any context and flags, or a loop of its
// own over Routine::Advance.
namespace Extensions {
Routine RunIn(double delay, std::function<void()> action);
Routine RunNextFrame(std::function<void()> action);
Routine RoutineRunEvery(double frequency, std::function<void()> action, bool callInstantly = false);
Routine AnimateRoutine(Scheduler& scheduler, double time, std::function<void(float)> parametricFunc);
}  // namespace Extensions

// Features keep a slot for each kind of animation, so that only one of a kind runs.
void PromiseStopper(ISchedulerPromise& slot);
void FireAndForgetPromiseRun(ISchedulerPromise& slot, Engine::Ref<Engine::Node> context, Scheduler& scheduler,
                             Routine routine);

}  // namespace Corvane::Scheduler
