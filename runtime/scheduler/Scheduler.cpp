/*
 * Starts routines, steps them in the pass they wait for and tells handlers when the high
 * performance mode changes. Run() takes the first step at once and lists the routine only if it
 * still waits; StepQueue() later steps those that are due, and Step() decides whether one pauses,
 * goes on or finishes. Work from RunOnMainThread() sits in a locked list until StepQueue() takes
 * it in. Handlers and routines may call back into the scheduler, so its lists are walked by index.
 */
#include "runtime/scheduler/Scheduler.h"

#include "engine/core/Node.h"
#include "runtime/assets/ObjectPool.h"

namespace Corvane::Scheduler {

namespace {

ISchedulerPromise NewRoutine() { return ISchedulerPromise(ObjectPool::GetObject<ActiveRoutine>()); }

Routine After(Schedule schedule, std::function<void()> action) {
    co_await schedule;
    action();
}

Routine AtOnce(std::function<void()> action) {
    action();
    co_return;
}

}  // namespace

Routine Extensions::RunIn(double delay, std::function<void()> action) {
    return After(Schedule::Wait(delay), std::move(action));
}

Routine Extensions::RunNextFrame(std::function<void()> action) {
    return After(Schedule::NextFrame, std::move(action));
}

Routine Extensions::RoutineRunEvery(double frequency, std::function<void()> action, bool callInstantly) {
    if (callInstantly) action();
    for (;;) {
        co_await Schedule::Wait(frequency);
        action();
    }
}

// Passes 0 in the first step, then a fraction in each frame and at last exactly 1: a time of 1
// with frames of 0.4 gives 0, 0.4, 0.8, 1. A time of 0 goes from 0 to 1 in the next frame, without
// a division.
static Routine Parametric(const Engine::Clock& clock, double time,
                          std::function<void(float)> parametricFunc) {
    parametricFunc(0);
    for (double passed = 0;;) {
        co_await Schedule::NextFrame;
        passed += clock.delta;
        if (!(passed < time)) break;
        parametricFunc(static_cast<float>(passed / time));
    }
    parametricFunc(1);
}

Routine Extensions::AnimateRoutine(Scheduler& scheduler, double time,
                                   std::function<void(float)> parametricFunc) {
    return Parametric(scheduler.Loop().clock, time, std::move(parametricFunc));
}

Scheduler::~Scheduler() {
    // What still runs ends here, and nobody hears of it. Its locals may start further routines, which end
    // as well.
    for (Entry& entry : _routines)
        if (entry.routine) entry.routine._routine->fin.Clear();
    for (size_t i = 0; i < _routines.size(); ++i) {
        const ISchedulerPromise routine = _routines[i].routine;
        routine.Cancel();
    }
}

ISchedulerPromise Scheduler::Run(Engine::Ref<Engine::Node> context, Routine routine, SchedulerFlags flags) {
    ISchedulerPromise promise = NewRoutine();
    ActiveRoutine& active = *promise._routine;
    // Remembered apart, for the reference empties when the node ends: Step() can so tell a routine
    // that lost its context from one that never had any.
    active.hasContext = static_cast<bool>(context);
    active.context = std::move(context);
    active.flags = flags;
    active.routine = std::move(routine);
    if (Step(active)) _routines.push_back({active.wakeTime, promise});
    return promise;
}

ISchedulerPromise Scheduler::HandOver(ISchedulerPromise routine) {
    std::scoped_lock hold(_handOverLock);
    _handedOver.push_back(routine);
    return routine;
}

ISchedulerPromise Scheduler::RunOnMainThread(Routine routine) {
    ISchedulerPromise promise = NewRoutine();
    promise._routine->routine = std::move(routine);
    return HandOver(std::move(promise));
}

ISchedulerPromise Scheduler::RunOnMainThread(std::function<void()> action) {
    ISchedulerPromise promise = NewRoutine();
    promise._routine->action = std::move(action);
    return HandOver(std::move(promise));
}

void Scheduler::StepQueue(SchedulerQueue queue) {
    const double now = Loop().clock.gameTime;
    // Ended entries go only here, for the loop below needs its indexes to hold and reads through
    // the entries' pointers.
    if (std::exchange(_someEnded, false))
        std::erase_if(_routines, [](const Entry& entry) { return !entry.routine; });
    {
        std::scoped_lock hold(_handOverLock);
        std::swap(_handedOver, _arrived);
    }
    // Taken from the back and later stepped from the back, they start in the order of arrival: A
    // and B are listed as B, A, and the loop below meets A first. With a wake time of 0 and no
    // schedule yet, they start in a per-frame pass.
    for (; !_arrived.empty(); _arrived.pop_back()) {
        ActiveRoutine& arrived = *_arrived.back()._routine;
        if (arrived.action) arrived.routine = AtOnce(std::exchange(arrived.action, nullptr));
        _routines.push_back({0, std::move(_arrived.back())});
    }

    // From the back, so routines started during the pass, which join at the end, are not stepped a
    // second time in it.
    for (size_t i = _routines.size(); i-- > 0;) {
        if (_routines[i].wakeTime > now) continue;
        // A copy keeps the routine alive during its step, in which other promises may go and the
        // list may grow.
        const ISchedulerPromise routine = _routines[i].routine;
        if (routine._routine->Queue() != queue) continue;
        if (Step(*routine._routine)) {
            _routines[i].wakeTime = routine._routine->wakeTime;
        } else {
            _routines[i].routine = {};
            _someEnded = true;
        }
    }
}

// A pause leaves wakeTime as it is, so the waiting time runs on. High performance mode is asked
// first and holds a routine with that flag even if it has no context.
bool Scheduler::Pauses(const ActiveRoutine& routine) const {
    using enum SchedulerFlags;
    if (_highPerformanceMode && routine.flags & PAUSE_IN_HIGH_PERFORMANCE_MODE) return true;
    if (!routine.hasContext || routine.flags & DO_NOT_PAUSE_WITH_CONTEXT) return false;
    return routine.flags & PAUSE_WHEN_CONTEXT_INACTIVE_IN_HIERARCHY ? !routine.context->ActiveInHierarchy()
                                                                    : !routine.context->Active();
}

bool Scheduler::Step(ActiveRoutine& active) {
    // Ended since its last step, by Stop() or Cancel() for example; the caller then takes it off
    // the list.
    if (active.state != ActiveRoutine::Running) return false;
    // A routine whose coroutine or context is gone ends as a success, so its Then() handlers run.
    const bool orphaned = !active.routine.Alive() || (active.hasContext && !active.context);
    if (!orphaned) {
        if (Pauses(active)) return true;
        try {
            if (!active.Resumes()) return true;
            // Asked again, because the condition called by Resumes() may have ended the routine.
            if (active.routine.Alive() && active.routine.Advance()) {
                active.wakeTime = Loop().clock.gameTime + active.routine.schedule.SleepFor;
                return true;
            }
        } catch (...) {
            // What a routine throws after it was cancelled in its own step is dropped, as its
            // handlers have been told already.
            if (active.state == ActiveRoutine::Cancelled) return false;
            active.failure = std::current_exception();
        }
    }
    if (active.failure)
        active.Finish(ActiveRoutine::Failed);
    else if (active.state != ActiveRoutine::Cancelled)
        active.Finish(ActiveRoutine::Succeeded);
    return false;
}

void Scheduler::SetHighPerformanceMode(bool on) {
    if (on == std::exchange(_highPerformanceMode, on)) return;
    Attempts attempt;
    // A count and not a flag, since a handler may change the mode again; only the outermost call
    // applies the handler changes that were put off.
    ++_announcing;
    for (size_t i = 0; i < _modeHandlers.size(); ++i)
        if (_modeHandlers[i].owner) attempt([&] { _modeHandlers[i].call(on); });
    if (--_announcing == 0) {
        while (!_modeHandlerChanges.empty()) {
            const auto change = std::move(_modeHandlerChanges.front());
            _modeHandlerChanges.pop_front();
            attempt(change);
        }
        std::erase_if(_modeHandlers, [](const ModeHandler& handler) { return !handler.owner; });
    }
    attempt.Raise();
}

Engine::HandlerId Scheduler::AddModeHandler(ModeHandler handler) {
    if (!handler.owner) return 0;
    const auto known = std::ranges::find_if(_modeHandlers, [&](const ModeHandler& other) {
        return !handler.method.empty() && other.method == handler.method && other.owner == handler.owner;
    });
    if (known != _modeHandlers.end()) return known->id;
    // Numbered before it is put off, so the caller gets an id at once; the later call keeps that
    // number.
    if (!handler.id) handler.id = ++_lastModeHandler;
    const Engine::HandlerId id = handler.id;
    if (_announcing) {
        _modeHandlerChanges.push_back([this, handler = std::move(handler)] { AddModeHandler(handler); });
    } else {
        // A copy, since the handler may add or remove others while it runs and so move the list.
        const auto call = handler.call;
        _modeHandlers.push_back(std::move(handler));
        call(_highPerformanceMode);
    }
    return id;
}

void Scheduler::RemoveModeHandler(Engine::HandlerId id) {
    if (_announcing)
        _modeHandlerChanges.push_back([this, id] { RemoveModeHandler(id); });
    else
        std::erase_if(_modeHandlers, [id](const ModeHandler& handler) { return handler.id == id; });
}

ISchedulerPromise Scheduler::RunIn(Engine::Ref<Engine::Node> context, double delay,
                                   std::function<void()> action) {
    return Run(std::move(context), Extensions::RunIn(delay, std::move(action)));
}
ISchedulerPromise Scheduler::RunNextFrame(Engine::Ref<Engine::Node> context, std::function<void()> action) {
    return Run(std::move(context), Extensions::RunNextFrame(std::move(action)));
}
ISchedulerPromise Scheduler::RunEvery(Engine::Ref<Engine::Node> context, double frequency,
                                      std::function<void()> action, bool callInstantly,
                                      SchedulerFlags flags) {
    return Run(std::move(context), Extensions::RoutineRunEvery(frequency, std::move(action), callInstantly),
               flags);
}
ISchedulerPromise Scheduler::Animate(Engine::Ref<Engine::Node> context, double time,
                                     std::function<void(float)> parametricFunc) {
    return Run(std::move(context), Extensions::AnimateRoutine(*this, time, std::move(parametricFunc)));
}

// The slot is emptied before Stop() runs, so a handler that looks at it finds no routine there.
void PromiseStopper(ISchedulerPromise& slot) { std::exchange(slot, {}).Stop(); }

void FireAndForgetPromiseRun(ISchedulerPromise& slot, Engine::Ref<Engine::Node> context, Scheduler& scheduler,
                             Routine routine) {
    // The old routine ends as a success before the new one takes its first step, so its handlers
    // run first.
    PromiseStopper(slot);
    slot = scheduler.Run(std::move(context), std::move(routine));
}

}  // namespace Corvane::Scheduler
