/*
 * Carries the life of a routine that was given to a scheduler. Promises count references to it,
 * and the last one puts it back into a pool. The coroutine advances from wait to wait until
 * Finish() tells the handlers and lets go of what the routine held. It may be dropped or ended
 * from inside its own step, which the code around a resume allows for.
 */
#include "runtime/scheduler/Routine.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "runtime/assets/ObjectPool.h"

namespace Corvane::Scheduler {

static const bool kPooled = (ObjectPool::CreatePool<ActiveRoutine>(&ActiveRoutine::Clear), true);

ISchedulerPromise::ISchedulerPromise(std::unique_ptr<ActiveRoutine> routine) : _routine(routine.release()) {
    ++_routine->references;
}
ISchedulerPromise::ISchedulerPromise(const ISchedulerPromise& other) : _routine(other._routine) {
    if (_routine) ++_routine->references;
}
ISchedulerPromise::~ISchedulerPromise() {
    if (_routine && --_routine->references == 0)
        ObjectPool::PutObject(std::unique_ptr<ActiveRoutine>(_routine));
}

void ISchedulerPromise::Stop() const {
    if (!HasFinished()) _routine->Finish(ActiveRoutine::Succeeded);
}
void ISchedulerPromise::Cancel() const {
    if (!HasFinished()) _routine->Finish(ActiveRoutine::Cancelled);
}
bool ISchedulerPromise::HasFinished() const { return !_routine || _routine->state != ActiveRoutine::Running; }
bool ISchedulerPromise::Completed() const {
    return HasFinished() && (!_routine || _routine->state != ActiveRoutine::Cancelled);
}

Routine& Routine::operator=(Routine&& other) noexcept {
    Drop();
    _self = std::exchange(other._self, nullptr);
    schedule = std::move(other.schedule);
    // The coroutine's promise points back to its Routine, so a move must set that pointer anew.
    if (_self) _self.promise().routine = this;
    return *this;
}

bool Routine::Advance() {
    // Code inside the step may call Drop(), which then only empties _self, for a running coroutine
    // must not be destroyed; this copy of the handle lets the method destroy it afterwards.
    const Handle self = _self;
    _running = true;
    self.resume();
    _running = false;
    // Copied out before destroy(), because the promise ends with the coroutine.
    const std::exception_ptr failure = self.promise().failure;
    const bool waits = _self && !self.done();
    if (!waits) {
        _self = nullptr;
        self.destroy();
    }
    if (failure) std::rethrow_exception(failure);
    return waits;
}

void Routine::Drop() {
    const Handle self = std::exchange(_self, nullptr);
    if (self && !_running) self.destroy();
}

SchedulerQueue ActiveRoutine::Queue() const {
    const Schedule& schedule = routine.schedule;
    return schedule.Awaited ? schedule.Awaited._routine->Queue() : schedule.Queue;
}

// Once the awaited routine has completed, the first check only sets its shouldResume and says no;
// the next check says yes. A cancelled one does not count as completed, so its waiter stays where
// it is.
bool ActiveRoutine::Resumes() {
    const Schedule& schedule = routine.schedule;
    if (schedule.Awaited)
        return schedule.Awaited.Completed() && std::exchange(schedule.Awaited._routine->shouldResume, true);
    return !schedule.Resume || schedule.Resume();
}

void ActiveRoutine::Finish(State end) {
    // Set first, so that Stop() or Cancel() from a handler does nothing more, and a fitting
    // handler added from now on runs at once.
    state = end;
    context = nullptr;
    Attempts attempt;
    if (end == Succeeded) {
        attempt([&] { then.Run(); });
    } else if (end == Failed && !error.Empty()) {
        attempt([&] { error.Run(failure); });
    } else if (end == Failed) {
        try {
            std::rethrow_exception(failure);
        } catch (...) {
            Engine::Log::Error(Engine::Log::CaughtText() + " Coroutine threw");
        }
    }
    attempt([&] { fin.Run(); });
    then.Clear();
    error.Clear();
    fin.Clear();
    routine.Drop();
    // The scheduler may still list this routine; with its waits gone it is met, and taken off, in
    // a per-frame pass.
    routine.schedule.Queue = SchedulerQueue::PerFrame;
    attempt([awaited = std::exchange(routine.schedule.Awaited, {})] { awaited.Cancel(); });
    attempt.Raise();
}

void ActiveRoutine::Clear() {
    state = Running;
    flags = SchedulerFlags::NONE;
    hasContext = shouldResume = false;
    wakeTime = 0;
    routine = {};
    action = nullptr;
    failure = nullptr;
    then.Clear();
    error.Clear();
    fin.Clear();
}

}  // namespace Corvane::Scheduler
