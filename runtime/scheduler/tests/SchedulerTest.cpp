/*
 * Drives a scheduler by hand, frame by frame, and checks in which pass, in which order and with
 * which end its routines go on. A Stage holds the loop, the scheduler and a journal; routines such
 * as Say and the handlers of Follow write into the journal, Frames moves the time on, and Heard
 * hands the lines over and empties it, so a check sees just what came since the last one. Later
 * tests add contexts, mode handlers, the ready-made routines and work that comes from or goes to
 * other threads.
 */
#include "engine/core/tests/Eventually.h"
#include "runtime/scheduler/Scheduler.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Node.h"

namespace Corvane::Scheduler {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Members end in reverse order, so the journal goes before the scheduler does. A test whose
// routines write while the scheduler is being destroyed must therefore reset own itself, while the
// journal is still there.
struct Stage {
    Engine::FrameLoop loop;
    Engine::Container scope{loop};
    Engine::Own<Engine::Node> root = Engine::Node::MakeRoot(scope, "root");
    Engine::Own<Scheduler> own = scope.Make<Scheduler>();
    Scheduler& scheduler = *own;
    std::vector<std::string> journal;

    void Frames(int count) {
        // A frame lasts a quarter of a second, so Wait(0.5) is over in the second frame. The step
        // is exact in binary, and sums of it do not drift past a wake time.
        for (int i = 0; i < count; ++i) loop.Step(0.25);
    }
    std::vector<std::string> Heard() { return std::exchange(journal, {}); }
    // Writes every kind of end into the journal.
    ISchedulerPromise Follow(std::string name, const ISchedulerPromise& routine) {
        // Handlers added to a routine that has already ended are called at once; the "late" lines
        // in EndsReachTheirHandlers depend on it.
        return routine.Then([this, name] { journal.push_back(name + " then"); })
            .Error([this, name](std::exception_ptr) { journal.push_back(name + " error"); })
            .Finally([this, name] { journal.push_back(name + " fin"); });
    }
};

// Writes its name, waits, writes it again, and so on.
Routine Say(Stage& stage, std::string name, std::vector<Schedule> waits) {
    // The name and the waits are copied into the coroutine, so temporaries will do, but the stage
    // is held by reference and must outlive the routine. One wait gives two lines, "a" and "a!";
    // no waits give just "a!".
    for (const Schedule& wait : waits) {
        stage.journal.push_back(name);
        co_await wait;
    }
    stage.journal.push_back(name + "!");
}

Routine Fail(Schedule first) {
    // Waiting first puts the failure into a later pass, when the caller of Run already holds the
    // promise and can have added handlers.
    co_await first;
    throw std::runtime_error("no luck");
}

TEST(SchedulerTest, FirstSegmentRunsInsideRunAndTheNewestGoesFirst) {
    Stage stage;
    // Without waits the routine reaches its end inside Run, so the promise comes back completed.
    EXPECT_TRUE(stage.scheduler.Run(Say(stage, "now", {})).Completed());
    for (const char* name : {"a", "b", "c"}) stage.scheduler.Run(Say(stage, name, {Schedule::NextFrame}));
    EXPECT_THAT(stage.Heard(), ElementsAre("now!", "a", "b", "c"));
    // One that is started during a pass does not go on in that pass.
    stage.scheduler.RunNextFrame([&] { stage.scheduler.Run(Say(stage, "d", {Schedule::NextFrame})); });
    // The routine of RunNextFrame is the newest and goes first: its action starts d, whose first
    // segment runs inside that Run. Then come c, b and a, while "d!" has to wait for the next
    // frame.
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("d", "c!", "b!", "a!"));
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("d!"));
}

TEST(SchedulerTest, EveryScheduleHasItsPassAndTime) {
    Stage stage;
    // Half a frame, so that each frame holds two physics steps.
    stage.loop.clock.fixedStep = 0.125f;
    int polls = 0;
    struct Case {
        const char* what;
        Schedule schedule;
        int frames;  // in which it goes on
    };
    // Four frames make exactly 1 second, so Wait(1) goes on in the 4th and Wait(1.01) in the 5th.
    // With both a time and a condition, polling begins once the time is up: the first poll is in
    // frame 4 and the second, which returns true, in frame 5. Polling from the start would have
    // let it go on in frame 4.
    const Case cases[] = {
        {"frame", Schedule::NextFrame, 1},
        {"wait", Schedule::Wait(1), 4},
        {"a little more", Schedule::Wait(1.01), 5},
        {"condition", Schedule::Func([&] { return ++polls == 3; }), 3},
        {"both", Schedule::Func(1, [frames = 0]() mutable { return ++frames == 2; }), 5},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        stage.scheduler.Run(Say(stage, "x", {one.schedule}));
        stage.Heard();
        // Stops one frame short, to show that the routine does not go on too early either.
        stage.Frames(one.frames - 1);
        EXPECT_THAT(stage.Heard(), IsEmpty());
        stage.Frames(1);
        EXPECT_THAT(stage.Heard(), ElementsAre("x!"));
    }

    const Promises::Promise<> promise;
    stage.scheduler.Run(Say(stage, "completable", {Schedule::WaitOn(promise)}));
    stage.Frames(3);
    // An error ends the wait just as success would. The routine does not go on inside this call
    // but in the next frame.
    promise.Error("late");
    EXPECT_THAT(stage.Heard(), ElementsAre("completable"));
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("completable!"));

    stage.scheduler.Run(Say(stage, "after", {Schedule::NextAfterFrame, Schedule::NextFrame}));
    stage.scheduler.Run(Say(stage, "physics", {Schedule::NextPhysicsStep, Schedule::NextPhysicsStep}));
    stage.Heard();
    stage.Frames(1);  // two physics steps, the frame, after it
    // "after" goes on in the pass behind the frame and then waits for a frame pass, which this
    // frame has already had, so its "after!" is not here yet.
    EXPECT_THAT(stage.Heard(), ElementsAre("physics", "physics!", "after"));
}

TEST(SchedulerTest, EndsReachTheirHandlers) {
    Stage stage;
    std::vector<std::string> lines;
    auto sink = Engine::Log::SetSink([&](auto, std::string_view text) { lines.emplace_back(text); });
    auto wait = [&] { return Say(stage, "", {Schedule::Wait(0.5)}); };
    struct Case {
        const char* what;
        std::function<ISchedulerPromise()> end;
        std::vector<std::string> heard;
        bool completed;
    };
    // Follows the routine before ending it, so the "early" handlers are in place when the end
    // comes.
    auto ended = [&](auto end) {
        return [&stage, &wait, end] {
            auto routine = stage.Follow("early", stage.scheduler.Run(wait()));
            end(routine);
            return routine;
        };
    };
    const std::vector<std::string> success = {"early then", "early fin", "late then", "late fin"};
    // Of two calls in a row the first decides: Stop then Cancel is a success, Cancel then Stop a
    // cancellation. Cancelling calls Finally alone and leaves Completed false, whereas a failure
    // counts as completed although Then is not called.
    const Case cases[] = {
        {"by itself", ended([&](auto&) { stage.Frames(2); }), success, true},
        {"stopped", ended([](auto& routine) { routine.Stop(), routine.Cancel(); }), success, true},
        {"cancelled",
         ended([](auto& routine) { routine.Cancel(), routine.Stop(); }),
         {"early fin", "late fin"},
         false},
        {"failed",
         [&] {
             auto routine = stage.Follow("early", stage.scheduler.Run(Fail(Schedule::NextFrame)));
             stage.Frames(1);
             return routine;
         },
         {"early error", "early fin", "late error", "late fin"},
         true},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        ISchedulerPromise routine = one.end();
        EXPECT_TRUE(routine.HasFinished());
        EXPECT_EQ(routine.Completed(), one.completed);
        stage.Follow("late", routine);
        // The waiting routine has an empty name, so its own lines are "" and "!". Dropping lines
        // shorter than two characters leaves those of the handlers.
        std::erase_if(stage.journal, [](const std::string& line) { return line.size() < 2; });
        EXPECT_EQ(stage.Heard(), one.heard);
        // Wait(0.5) would be over after two of these frames, so silence shows that an ended
        // routine does not go on and that no handler is called twice.
        stage.Frames(4);
        EXPECT_THAT(stage.Heard(), IsEmpty());
    }

    // The failure above had an Error handler and was not logged. Without one the text goes to the
    // log, and Finally is called after that.
    EXPECT_THAT(lines, IsEmpty());
    stage.scheduler.Run(Fail(Schedule::NextFrame)).Finally([&] { lines.push_back("fin"); });
    stage.Frames(1);
    EXPECT_THAT(lines, ElementsAre("no luck Coroutine threw", "fin"));

    // A predicate or a handler that fails does not keep others from going on.
    lines.clear();
    stage.scheduler.Run(Say(stage, "x", {Schedule::Wait(0.5)}));
    stage.scheduler.Run(
        Say(stage, "y", {Schedule::Func([]() -> bool { throw std::runtime_error("broken"); })}));
    // This is the newest routine, so its failing handler is logged before the failing predicate of
    // y. The predicate ends y without a "y!", and x still goes on in the second frame.
    stage.scheduler.RunNextFrame([] {}).Then([] { throw std::runtime_error("bad handler"); });
    stage.Frames(2);
    EXPECT_THAT(lines, ElementsAre("a step of the frame: bad handler", "broken Coroutine threw"));
    EXPECT_THAT(stage.Heard(), ElementsAre("x", "y", "x!"));
    // The sink writes into a local vector, so the former one must be back before this test
    // returns.
    Engine::Log::SetSink(sink);
}

TEST(SchedulerTest, ContextPausesAndEndsItsRoutines) {
    struct Case {
        SchedulerFlags flags;
        bool own, parent;
        bool pauses;
    };
    using enum SchedulerFlags;
    // With no flags the context's own switch counts and that of its parent does not. The hierarchy
    // flag makes the parent count too, and the flag against pausing wins when both are set.
    const Case cases[] = {
        {NONE, false, true, true},
        {NONE, true, false, false},
        {PAUSE_WHEN_CONTEXT_INACTIVE_IN_HIERARCHY, true, false, true},
        {DO_NOT_PAUSE_WITH_CONTEXT, false, false, false},
        {DO_NOT_PAUSE_WITH_CONTEXT | PAUSE_WHEN_CONTEXT_INACTIVE_IN_HIERARCHY, false, false, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(&one - cases);
        Stage stage;
        Engine::Node& parent = stage.root->AddChild();
        Engine::Node& context = parent.AddChild();
        auto routine = stage.Follow(
            "x", stage.scheduler.Run(context, Say(stage, "", {Schedule::Wait(0.5), Schedule::Wait(9)}),
                                     one.flags));
        context.SetActive(one.own);
        parent.SetActive(one.parent);
        stage.Heard();
        stage.Frames(3);
        // The wait of 0.5 is over after two of the three frames, so a routine that is not paused
        // has written its second line by now.
        EXPECT_EQ(stage.Heard().empty(), one.pauses);
        context.SetActive(true);
        parent.SetActive(true);
        stage.Frames(1);
        // One frame is enough after switching on, because the wait kept running out during the
        // pause: had its time stood still, a quarter of a second would still be missing. A routine
        // that did not pause is by now in its wait of 9 seconds and silent.
        EXPECT_EQ(stage.Heard().empty(), !one.pauses);
        context.DestroyNow();
        // Destroying the context does not end the routine on the spot; that happens in a later
        // pass and counts as a stop, with Then and Finally. The 40 frames make 10 seconds, longer
        // than the last wait, and still no "!" comes.
        EXPECT_FALSE(routine.HasFinished());
        stage.Frames(40);
        EXPECT_THAT(stage.Heard(), ElementsAre("x then", "x fin"));
    }

    Stage stage;
    Engine::Ref<Engine::Node> gone = stage.root->AddChild();
    gone->DestroyNow();
    stage.scheduler.Run(gone, Say(stage, "free", {Schedule::NextFrame}));
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("free", "free!"));
}

struct Blinker : Engine::Component {
    Routine Blink() {
        // This copy lives in the coroutine's own storage, so the weak pointer in the test expires
        // only when that is gone as well as the component.
        const std::shared_ptr<int> held = _held;
        for (;;) {
            ++blinks;
            co_await Schedule::NextFrame;
        }
    }
    int blinks = 0;
    std::shared_ptr<int> _held = std::make_shared<int>();
};

TEST(SchedulerTest, MemberRoutinesEndWithTheirObject) {
    Stage stage;
    auto& blinker = stage.root->Create<Blinker>();
    const std::weak_ptr<int> held = blinker._held;
    auto routine = stage.Follow("x", stage.scheduler.Run(blinker.Blink()));
    const Routine neverStarted = blinker.Blink();
    stage.Frames(2);
    // One blink inside Run and one in each of the two frames.
    EXPECT_EQ(blinker.blinks, 3);
    blinker.Host().DestroyNow();
    // Both the component and the suspended coroutine are gone as soon as DestroyNow returns,
    // before any further pass.
    EXPECT_TRUE(held.expired());
    EXPECT_FALSE(neverStarted.Alive());
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("x then", "x fin"));
}

TEST(SchedulerTest, RoutinesWaitForRoutines) {
    Stage stage;
    auto start = [&] {
        auto inner = stage.scheduler.Run(Say(stage, "inner", {Schedule::Wait(0.5)}));
        return std::pair(stage.scheduler.Run(Say(stage, "outer", {inner})), inner);
    };
    start();
    stage.Heard();
    // outer was started last and is stepped first, so in the second frame it looks at inner just
    // before inner ends. It sees the end in the third frame.
    stage.Frames(2);
    EXPECT_THAT(stage.Heard(), ElementsAre("inner!"));
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), IsEmpty());  // it sees the end in one pass and goes on in the next
    stage.Frames(1);
    EXPECT_THAT(stage.Heard(), ElementsAre("outer!"));

    auto [outer, inner] = start();
    inner.Cancel();
    stage.Frames(9);
    // A cancelled inner does not end the wait, so outer stays unfinished. In the other direction
    // cancelling is passed on: inner ends with outer, and as cancelled.
    EXPECT_FALSE(outer.HasFinished());

    std::tie(outer, inner) = start();
    outer.Cancel();
    EXPECT_TRUE(inner.HasFinished());
    EXPECT_FALSE(inner.Completed());
}

Routine StopAndAwait(Stage& stage, const ISchedulerPromise& self, ISchedulerPromise& inner) {
    // Run returns its promise after the first segment, so self is empty until the routine has
    // waited once.
    co_await Schedule::NextFrame;
    // Stopping calls the handlers at once but does not break off the running code, which goes on
    // to its next wait. That is why "inner" comes after "self fin" in the journal.
    self.Stop();
    inner = stage.scheduler.Run(Say(stage, "inner", {Schedule::Wait(0.5)}));
    co_await inner;
    ADD_FAILURE();
}

TEST(SchedulerTest, ARoutineThatStopsItselfWaitsForNothing) {
    Stage stage;
    ISchedulerPromise self, inner;
    self = stage.scheduler.Run(StopAndAwait(stage, self, inner));
    stage.Follow("self", self);
    stage.Frames(4);
    // Four frames are more than inner's wait of 0.5, yet there is no "inner!": it was ended along
    // with the routine that awaited it.
    EXPECT_TRUE(inner.HasFinished());
    EXPECT_THAT(stage.Heard(), ElementsAre("self then", "self fin", "inner"));
}

TEST(SchedulerTest, WhatStartsWhileItEndsEndsToo) {
    Stage stage;
    // Its destructor starts further routines while the coroutine that holds it is being destroyed,
    // and so while the scheduler itself ends.
    struct Starts {
        std::function<void()> last;
        ~Starts() { last(); }
    };
    const auto end = [](Stage& stage) -> Routine {
        const Starts further{[&] {
            for (int i = 0; i < 100; ++i) stage.scheduler.Run(Say(stage, "late", {Schedule::NextFrame}));
        }};
        co_await Schedule::Wait(1000);
    };
    for (int i = 0; i < 3; ++i) stage.scheduler.Run(end(stage));
    stage.own.reset();
    // Three routines start 100 each, and each of those writes "late" once inside Run; none gets as
    // far as "late!".
    EXPECT_EQ(stage.Heard().size(), 300u);
}

TEST(SchedulerTest, HighPerformanceModePausesMarkedRoutines) {
    Stage stage;
    Scheduler& scheduler = stage.scheduler;
    int marked = 0, other = 0;
    scheduler.RunEvery(
        0, [&] { ++marked; }, false, SchedulerFlags::PAUSE_IN_HIGH_PERFORMANCE_MODE);
    scheduler.RunEvery(0, [&] { ++other; });
    Engine::Node& node = stage.root->AddChild();
    auto listener = [&](std::string name) {
        return [&, name](bool on) { stage.journal.push_back(name + (on ? " on" : " off")); };
    };
    // While the mode is off this handler does nothing, so it adds its listener during the change
    // to on.
    scheduler.WhenHighPerformanceModeChanges(node, [&](bool on) {
        if (on) scheduler.WhenHighPerformanceModeChanges(*stage.root, listener("new"));
    });
    scheduler.WhenHighPerformanceModeChanges(node, listener("old"));
    scheduler.SetHighPerformanceMode(true);
    scheduler.SetHighPerformanceMode(true);
    // "old off" is the call at registration. The listener added during the change hears once the
    // others have, hence "new on" after "old on", and setting the same mode again is silent.
    EXPECT_THAT(stage.Heard(), ElementsAre("old off", "old on", "new on"));
    stage.Frames(2);
    EXPECT_EQ(marked, 0);
    EXPECT_EQ(other, 2);
    // Ends the two handlers that node owns; "new" belongs to the root and hears the next change.
    node.DestroyNow();
    scheduler.SetHighPerformanceMode(false);
    EXPECT_THAT(stage.Heard(), ElementsAre("new off"));
    stage.Frames(2);
    EXPECT_EQ(marked, 2);
}

TEST(SchedulerTest, ListenersHearOnceAndCanBeRemoved) {
    Stage stage;
    struct Effect : Engine::Component {
        void OnMode(bool) { ++calls; }
        int calls = 0;
    };
    auto& effect = stage.root->Create<Effect>();
    const auto id = stage.scheduler.WhenHighPerformanceModeChanges(effect, &Effect::OnMode);
    // The same member function of the same owner is not added twice: the first id comes back and
    // there is no second call.
    EXPECT_EQ(stage.scheduler.WhenHighPerformanceModeChanges(effect, &Effect::OnMode), id);
    EXPECT_EQ(effect.calls, 1);
    stage.scheduler.SetHighPerformanceMode(true);
    EXPECT_EQ(effect.calls, 2);
    // The mode is on at registration, so the first call removes nothing. The change to off removes
    // the other handler, which still hears that change as its third call and misses the next one.
    const auto remover = stage.scheduler.WhenHighPerformanceModeChanges(*stage.root, [&](bool on) {
        if (!on) stage.scheduler.RemoveModeHandler(id);
    });
    stage.scheduler.SetHighPerformanceMode(false);
    stage.scheduler.RemoveModeHandler(remover);
    stage.scheduler.SetHighPerformanceMode(true);
    EXPECT_EQ(effect.calls, 3);
}

TEST(SchedulerTest, RoutinesCanBeRunByHand) {
    int calls = 0;
    Routine routine = Extensions::RoutineRunEvery(
        0.5, [&] { ++calls; }, true);
    // Creating a routine runs none of its code; the first Advance does.
    EXPECT_EQ(calls, 0);
    for (int i = 1; i < 4; ++i) {
        EXPECT_TRUE(routine.Advance());
        EXPECT_EQ(calls, i);
        // No scheduler is involved: Advance goes as far as the next wait, and whoever calls it
        // reads from schedule how long to sleep.
        EXPECT_EQ(routine.schedule.SleepFor, 0.5);
    }
}

TEST(SchedulerTest, ReadyMadeRoutines) {
    Stage stage;
    Scheduler& scheduler = stage.scheduler;
    std::vector<float> values;
    scheduler.Animate(1, [&](float t) { values.push_back(t); });
    stage.Frames(5);
    // Four frames fill the second, and both ends are included, which makes five values. A time of
    // 0 still gives 0 and then 1.
    EXPECT_THAT(values, ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
    values.clear();
    scheduler.Animate(0, [&](float t) { values.push_back(t); });
    stage.Frames(2);
    EXPECT_THAT(values, ElementsAre(0, 1));

    int instantly = 0, later = 0;
    scheduler.RunEvery(
        0.5, [&] { ++instantly; }, true);
    scheduler.RunEvery(0.5, [&] { ++later; });
    stage.Frames(4);
    // In 1 second the calls fall at 0, 0.5 and 1 for the first and at 0.5 and 1 for the second.
    EXPECT_EQ(instantly, 3);
    EXPECT_EQ(later, 2);

    ISchedulerPromise slot;
    for (const char* name : {"first", "second"}) {
        FireAndForgetPromiseRun(slot, *stage.root, scheduler, Say(stage, name, {Schedule::NextFrame}));
        stage.Follow(name, slot);
    }
    // The routine in the slot is stopped, handlers included, before the new one writes its first
    // line.
    EXPECT_THAT(stage.Heard(), ElementsAre("first", "first then", "first fin", "second"));
    PromiseStopper(slot);
    // An empty slot is allowed, so stopping twice does no harm.
    PromiseStopper(slot);
    EXPECT_FALSE(slot);
}

TEST(SchedulerTest, OtherThreadsHandOverWork) {
    Stage stage;
    stage.scheduler.Run(Say(stage, "old", {Schedule::NextFrame}));
    std::thread([&] {
        stage.scheduler.RunOnMainThread([&] { stage.journal.push_back("first"); });
        stage.scheduler.RunOnMainThread(Say(stage, "second", {Schedule::NextFrame}));
    }).join();
    EXPECT_THAT(stage.Heard(), ElementsAre("old"));
    stage.Frames(1);
    // Work handed over starts in the order it came and before the older routine is stepped.
    EXPECT_THAT(stage.Heard(), ElementsAre("first", "second", "old!"));

    std::vector<std::jthread> threads;
    // A plain int will do, because the actions run in the frames of this thread.
    int sum = 0;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int j = 0; j < 100; ++j) stage.scheduler.RunOnMainThread([&] { ++sum; });
        });
    for (int i = 0; i < 20; ++i) stage.Frames(1);
    // Joins the threads, so that one more frame takes in whatever they handed over last.
    threads.clear();
    stage.Frames(1);
    EXPECT_EQ(sum, 400);
}

TEST(SchedulerTest, NoThreadsHandlerIsLost) {
    Stage stage;
    std::atomic<int> calls = 0;
    constexpr int kJobs = 2000;
    for (int i = 0; i < kJobs; ++i) {
        const auto promise = stage.scheduler.RunOnBackgroundThread([] {});
        // The handler is added on another thread while a frame here may be completing the same
        // promise. It must be called whichever comes first, and over many rounds both orders can
        // occur.
        stage.scheduler.RunOnBackgroundThread([promise, &calls] { promise.Then([&calls] { ++calls; }); });
        stage.Frames(1);
    }
    EXPECT_TRUE(Orvex::Eventually([&] { stage.Frames(1); }, [&] { return calls == kJobs; }));
}

// The test drops the returned task and the result arrives all the same. Both references must stay
// valid until then.
Engine::Task<> Count(Scheduler& scheduler, int& result) {
    result = co_await scheduler.RunOnBackgroundThread([] { return 42; });
}

TEST(SchedulerTest, BackgroundJobsReportOnTheMainThread) {
    Stage stage;
    const std::thread::id main = std::this_thread::get_id();
    int ended = 0, counted = 0;
    auto end = [&] {
        EXPECT_EQ(std::this_thread::get_id(), main);
        ++ended;
    };
    stage.scheduler.RunOnBackgroundThread([&] { EXPECT_NE(std::this_thread::get_id(), main); }).Then(end);
    stage.scheduler.RunOnBackgroundThread([]() -> int { throw std::runtime_error("broken"); })
        .Then([](int) { ADD_FAILURE(); })
        .Error([&](const std::string& text) { EXPECT_EQ(text, "broken"); })
        .Finally(end);
    Count(stage.scheduler, counted);
    // The jobs may be done by now, but their promises complete in a frame and none has run, so
    // this does not depend on timing.
    EXPECT_EQ(ended, 0);
    while (ended < 2 || !counted) {
        std::this_thread::yield();
        stage.Frames(1);
    }
    EXPECT_EQ(counted, 42);
    // Jobs that nobody waits for any more.
    for (int i = 0; i < 20; ++i) stage.scheduler.RunOnBackgroundThread([] { return std::string(50, 'x'); });
}

}  // namespace
}  // namespace Corvane::Scheduler
