/*
 * Advances the game by one frame per Step: clocks first, then posted work, physics, input,
 * updates, waiting tasks, drawing and the end of the frame. Tasks wait in linked lists for a
 * moment of the frame, or in two heaps for game time or real time. Callbacks may add, end or
 * destroy the things being stepped, so the passes work on counts, weak references or detached
 * lists. Component steps, posted work and end actions run under Log::Guard, so a failure is logged
 * and the frame goes on.
 */
#include "engine/core/FrameLoop.h"

#include "engine/core/Component.h"
#include "engine/core/Log.h"

namespace Engine {

void MainThreadQueue::Post(std::function<void()> work) {
    std::scoped_lock hold(_lock);
    _posted.push_back(std::move(work));
}

// The lock guards _posted, while _running and _next belong to the calling thread. The lock is free
// while work runs, so work may itself Post.
size_t MainThreadQueue::Run(double budget) {
    using SteadyClock = std::chrono::steady_clock;
    const auto end = SteadyClock::now() + std::chrono::duration<double>(budget);
    const auto left = [this] {
        std::scoped_lock hold(_lock);
        return _running.size() - _next + _posted.size();
    };
    // The number is fixed at the start, so work that posts more work can't keep this going: with 3
    // items that each post one, 3 run and 3 are reported as left.
    for (size_t most = left(); most > 0 && SteadyClock::now() < end; --most) {
        if (_next == _running.size()) {
            _running.clear();
            _next = 0;
            std::scoped_lock hold(_lock);
            std::swap(_running, _posted);
            if (_running.empty()) return 0;
        }
        // Moved out before the call, so that work which calls Clear doesn't destroy itself while
        // it runs.
        auto work = std::move(_running[_next++]);
        Log::Guard("posted work", work);
    }
    return left();
}

void MainThreadQueue::Clear() {
    // Destroyed after the lock is released, since what the dropped work captured may call Post as
    // it goes, and the mutex is not recursive.
    std::vector<std::function<void()>> dropped;
    {
        std::scoped_lock hold(_lock);
        std::swap(dropped, _posted);
    }
    _running.clear();
    _next = 0;
}

namespace {
thread_local std::vector<FrameLoop*> loops;
}

FrameLoop::FrameLoop() {
    loops.push_back(this);
    TaskPromise::homeless = this;
}

FrameLoop::~FrameLoop() {
    // First, while the loop's lists and timers are still there for whatever the ending objects
    // have to leave.
    EndOwned();
    std::erase(loops, this);
    TaskPromise::homeless = loops.empty() ? nullptr : loops.back();
}

FrameLoop& FrameLoop::Current() {
    if (loops.empty()) throw std::logic_error("no frame loop on this thread");
    return *loops.back();
}

void FrameLoop::Step(double seconds) {
    if (!loops.empty() && loops.back() != this) {  // of several, the one that steps is current
        std::erase(loops, this);
        loops.push_back(this);
        TaskPromise::homeless = this;
    }
    clock.frame++;
    clock.realDelta = static_cast<float>(seconds);
    clock.delta = static_cast<float>(seconds * clock.scale);
    // The first frame has nothing to smooth. Later ones take a fifth of the new value: 0.020
    // followed by a delta of 0.030 gives 0.022.
    clock.smoothDelta = clock.frame == 1 ? clock.delta : glm::mix(clock.smoothDelta, clock.delta, 0.2f);
    clock.realTime += seconds;
    clock.gameTime += seconds * clock.scale;

    posted.Run(0.010);

    static constexpr double kMostPhysicsPerFrame = 1.0 / 3;
    // The cap keeps a long stall from causing ever more steps. With a fixedStep of 0.02, a frame
    // of 2 seconds runs 16 steps and carries about 0.013 over.
    _unsteppedPhysics = std::min(_unsteppedPhysics + clock.delta, kMostPhysicsPerFrame);
    for (; _unsteppedPhysics >= clock.fixedStep; _unsteppedPhysics -= clock.fixedStep) {
        Run(kFixed);
        Log::Guard("physics", [&] { physics.Run(clock.fixedStep); });
        Resume(_nextPhysicsStep);
    }

    Log::Guard("input", [&] { beforeUpdate.Run(); });
    StartComponents();
    Run(kUpdate);
    Resume(_nextFrame);
    _gameTimers.Run(clock.gameTime);
    _realTimers.Run(clock.realTime);
    if (motion) motion->Step(clock);
    Run(kLate);
    Log::Guard("drawing", [&] { draw.Run(); });
    Resume(_frameEnd);
    RunEndOfFrame();
}

// The count is taken before the loop, so a step added during the pass first runs in the next one.
// Empty slots are closed up after the loop, because moving entries earlier would make it skip or
// repeat some.
void FrameLoop::Run(Pass pass) {
    auto& steps = _steps[pass];
    bool holes = false;
    for (size_t i = 0, count = steps.size(); i < count; ++i) {
        Scoped* scoped = steps[i];
        if (!scoped) {
            holes = true;
            continue;
        }
        if (!scoped->_stepping) continue;
        Log::Guard("a step of the frame", [&] {
            switch (pass) {
                case kFixed:
                    return scoped->OnFixedUpdate();
                case kUpdate:
                    return scoped->OnUpdate();
                default:
                    return scoped->OnLateUpdate();
            }
        });
    }
    if (!holes) return;
    size_t kept = 0;
    for (Scoped* scoped : steps) {
        if (!scoped) continue;
        // Each entry records its own slot, which must follow the move: in [A, null, B], B goes
        // from 2 to 1.
        scoped->_steps[pass] = static_cast<int>(kept);
        steps[kept++] = scoped;
    }
    steps.resize(kept);
}

// The waits move to a local list first. A task that waits for the same moment again joins the
// member list and is left for the next call, instead of being resumed here forever.
void FrameLoop::Resume(Link& waiting) {
    Link due;
    due.Take(waiting);
    while (due.Linked()) {
        auto* wait = static_cast<Wait*>(due.next);
        // Before Resume, because the wait lives in the coroutine's frame and may be gone when
        // Resume returns.
        wait->Unlink();
        wait->task->Resume();
    }
}

void FrameLoop::StartComponents() {
    // The size is read anew each time, so components that join during an OnStart are started in
    // the same frame.
    for (size_t i = 0; i < _starting.size(); ++i) {
        if (Component* component = _starting[i].Get()) Log::Guard("OnStart", [&] { component->Start(); });
    }
    _starting.clear();
}

void FrameLoop::RunEndOfFrame() {
    for (size_t i = 0; i < _endOfFrame.size(); ++i) {
        // Moved out, since an action may add another and make the vector reallocate under the one
        // that runs.
        auto action = std::move(_endOfFrame[i]);
        Log::Guard("the end of a frame", action);
    }
    _endOfFrame.clear();
}

// Weak references are gathered before the first visit, because a visit may destroy objects and
// break the chain being walked.
void FrameLoop::ForEach(const std::function<void(Scoped&)>& visit) const {
    std::vector<Ref<Scoped>> everybody;
    for (Link* link = _everybody.next; link != &_everybody; link = link->next)
        everybody.emplace_back(static_cast<Scoped::Place*>(link)->self);
    for (auto& scoped : everybody)
        if (scoped) visit(*scoped);
}

void FrameLoop::SetFocus(bool focused) {
    ForEach([&](Scoped& scoped) { Log::Guard("OnFocus", [&] { scoped.OnFocus(focused); }); });
}
void FrameLoop::SetPaused(bool paused) {
    ForEach([&](Scoped& scoped) { Log::Guard("OnPause", [&] { scoped.OnPause(paused); }); });
}
void FrameLoop::Quit() {
    if (std::exchange(_quitting, true)) return;
    ForEach([](Scoped& scoped) { Log::Guard("OnQuit", [&] { scoped.OnQuit(); }); });
}

// A binary heap whose elements know their place, so that a dropped task leaves it at once.
void FrameLoop::Timers::Place(size_t index, Timer timer) {
    heap[index] = timer;
    timer.wait->index = index;
}

// Moves the timer up while it is earlier than its parent, then down while a child is earlier.
// Equal due times go by order, so the wait that began first ends first.
void FrameLoop::Timers::Sift(size_t index, Timer timer) {
    auto before = [](const Timer& a, const Timer& b) {
        return a.due != b.due ? a.due < b.due : a.order < b.order;
    };
    while (index > 0 && before(timer, heap[(index - 1) / 2])) {
        Place(index, heap[(index - 1) / 2]);
        index = (index - 1) / 2;
    }
    for (size_t child; (child = 2 * index + 1) < heap.size(); index = child) {
        if (child + 1 < heap.size() && before(heap[child + 1], heap[child])) ++child;
        if (!before(heap[child], timer)) break;
        Place(index, heap[child]);
    }
    Place(index, timer);
}

// Run takes what is due up to now, so without this a task that loops on waits of zero seconds
// would never let it finish.
void FrameLoop::Timers::Add(double due, TimeWait& wait) {
    // A wait that begins now ends in the next frame at the earliest.
    if (due <= passed) due = std::nextafter(passed, std::numeric_limits<double>::max());
    Timer timer{due, order++, &wait};
    heap.push_back(timer);
    Sift(heap.size() - 1, timer);
}

void FrameLoop::Timers::Remove(TimeWait& wait) {
    Timer last = heap.back();
    heap.pop_back();
    // The last timer fills the gap and may have to go up as well as down. Removing 11 from [1, 10,
    // 2, 11, 12, 3] puts 3 below 10, so they change places.
    if (last.wait != &wait) Sift(wait.index, last);
}

void FrameLoop::Timers::Run(double now) {
    passed = now;
    while (!heap.empty() && heap.front().due <= now) {
        TimeWait& wait = *heap.front().wait;
        Remove(wait);
        // Out of the heap and marked so before Resume, which may destroy the wait; its destructor
        // would otherwise remove it a second time.
        wait.timers = nullptr;
        wait.task->Resume();
    }
}

void TimeWait::Start(TaskPromise& waiter) {
    auto& loop = FrameLoop::Current();
    task = &waiter;
    timers = real ? &loop._realTimers : &loop._gameTimers;
    timers->Add((real ? loop.clock.realTime : loop.clock.gameTime) + seconds, *this);
}

TimeWait::~TimeWait() {
    if (timers) timers->Remove(*this);
}

Task<> Until(std::function<bool()> condition) {
    while (!condition()) co_await NextFrame();
}

}  // namespace Engine
