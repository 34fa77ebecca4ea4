#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/HandlerList.h"
#include "engine/core/Task.h"

namespace Engine {

class Component;
class Scoped;

// Work that other threads hand to the main thread.
class MainThreadQueue {
public:
    void Post(std::function<void()> work);
    // Runs what has been posted by now, oldest first, for at most that many seconds. Tells how much is left
    // for the next call.
    size_t Run(double budget);
    // Drops what still waits.
    void Clear();

private:
    std::mutex _lock;
    std::vector<std::function<void()>> _posted;
    std::vector<std::function<void()>> _running;
    size_t _next = 0;
};

// A task that waits for a moment of the frame loop.
struct Wait : Link {
    bool await_ready() const { return false; }
    void await_resume() const {}
    TaskPromise* task = nullptr;
};

// What the frame loop steps without knowing it.
struct FramePart {
    virtual ~FramePart() = default;
    virtual void Step(const Clock& clock) = 0;
};

// Steps the whole game. One frame: posted work, physics steps, OnStart, OnUpdate, waiting tasks,
// OnLateUpdate, drawing, tasks that wait for the end of the frame, destruction.
class FrameLoop : public Owner {
public:
    FrameLoop();
    ~FrameLoop() override;

    // The loop that steps this thread's game; for the awaitables below.
    static FrameLoop& Current();

    void Step(double seconds);

    Clock clock;
    MainThreadQueue posted;
    // Work for other threads is done inside the calls that ask for it: for a game that is stepped faster than
    // real time.
    bool workAtOnce = false;

    // Places for the engine's own systems, in the order of a frame.
    HandlerList<> beforeUpdate;         // input
    HandlerList<float> physics;         // one fixed step
    HandlerList<> draw;                 // layout and drawing
    std::unique_ptr<FramePart> motion;  // once something moves

    // The application as a whole.
    void SetFocus(bool focused);
    void SetPaused(bool paused);
    void Quit();
    bool Quitting() const { return _quitting; }

    // Runs the action at the end of this frame, when destroyed objects go.
    void AtEndOfFrame(std::function<void()> action) { _endOfFrame.push_back(std::move(action)); }

    // Every living component and service of that type, also those switched off.
    template <class T>
    std::vector<T*> FindAll() const {
        std::vector<T*> found;
        ForEach([&](Scoped& scoped) {
            if (auto* match = dynamic_cast<T*>(&scoped)) found.push_back(match);
        });
        return found;
    }

private:
    friend class Scoped;
    friend class Component;
    friend struct FrameWait;
    friend struct TimeWait;

    enum Pass { kFixed, kUpdate, kLate, kPasses };
    struct Timer {
        double due;
        uint64_t order;
        struct TimeWait* wait;
    };
    struct Timers {
        void Add(double due, TimeWait& wait);
        void Remove(TimeWait& wait);
        void Run(double now);
        void Place(size_t index, Timer timer);
        void Sift(size_t index, Timer timer);
        std::vector<Timer> heap;
        uint64_t order = 0;
        double passed = -1;
    };

    void ForEach(const std::function<void(Scoped&)>& visit) const;
    void Run(Pass pass);
    static void Resume(Link& waiting);
    void StartComponents();
    void RunEndOfFrame();

    std::vector<Scoped*> _steps[kPasses];
    std::vector<Ref<Component>> _starting;
    std::vector<std::function<void()>> _endOfFrame;
    Link _everybody;
    Link _nextFrame, _nextPhysicsStep, _frameEnd;
    Timers _gameTimers, _realTimers;
    double _unsteppedPhysics = 0;
    bool _quitting = false;
};

struct FrameWait : Wait {
    explicit FrameWait(Link FrameLoop::*moment) : moment(moment) {}
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiter) {
        task = &waiter.promise();
        InsertBefore(FrameLoop::Current().*moment);
    }
    Link FrameLoop::*moment;

    static FrameWait Update() { return FrameWait(&FrameLoop::_nextFrame); }
    static FrameWait PhysicsStep() { return FrameWait(&FrameLoop::_nextPhysicsStep); }
    static FrameWait EndOfFrame() { return FrameWait(&FrameLoop::_frameEnd); }
};

struct TimeWait {
    TimeWait(double seconds, bool real) : seconds(seconds), real(real) {}
    TimeWait(const TimeWait&) = delete;
    ~TimeWait();
    bool await_ready() const { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiter) {
        Start(waiter.promise());
    }
    void await_resume() const {}

    void Start(TaskPromise& waiter);
    double seconds;
    bool real;
    TaskPromise* task = nullptr;
    FrameLoop::Timers* timers = nullptr;
    size_t index = 0;
};

// What a task can wait for: `co_await Seconds(0.4f);`
inline FrameWait NextFrame() { return FrameWait::Update(); }
inline FrameWait NextPhysicsStep() { return FrameWait::PhysicsStep(); }
inline FrameWait EndOfFrame() { return FrameWait::EndOfFrame(); }
inline TimeWait Seconds(double gameTime) { return {gameTime, false}; }
inline TimeWait RealSeconds(double realTime) { return {realTime, true}; }
Task<> Until(std::function<bool()> condition);

}  // namespace Engine
