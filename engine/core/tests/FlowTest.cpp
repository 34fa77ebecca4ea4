/*
 * Checks by a log of letters when flows start, go on and end. Shown writes its letter in lower
 * case when built and in upper case when destroyed, so the log tells which coroutine ended and in
 * which order. The events they wait for are handler lists that the tests call by hand, or signals
 * fired at a component.
 */
#include "engine/core/Flow.h"

#include <gtest/gtest.h>

#include "engine/core/Node.h"

namespace Engine {
namespace {

struct Said {
    std::string word;
};

struct FlowTest : testing::Test {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    std::string log;

    // Something that shows as long as the flow has it.
    struct Shown {
        std::string& log;
        char name;
        Shown(std::string& log, char name) : log(log), name(name) { log += name; }
        ~Shown() { log += char(std::toupper(name)); }
    };
    Task<> Inner(HandlerList<>& next) {
        Shown shown(log, 'b');
        co_await Next(next);
    }
    Task<> Outer(HandlerList<>& next) {
        Shown shown(log, 'a');
        co_await Flow(Inner(next));
        log += '.';
        Flow beside = Inner(next);
        co_await Next(next);
    }
};

TEST_F(FlowTest, WhatItShowsGoesWithIt) {
    HandlerList<> next;
    Flow(Outer(next)).Stop();
    EXPECT_EQ(std::exchange(log, ""), "abBA");
    Flow flow = Outer(next);
    EXPECT_EQ(log, "ab");
    // The waiting Inner ends with B, then Outer goes on with the dot and starts a second Inner.
    // The wait of that one begins during this call and is not met by it, so b comes last.
    next();
    EXPECT_EQ(log, "abB.b");
    flow.Stop();
    EXPECT_EQ(log, "abB.bBA");
    next();
    EXPECT_EQ(log, "abB.bBA");
}

TEST_F(FlowTest, EndsWithWhatItWaitsFor) {
    auto button = std::make_unique<HandlerList<>>();
    Flow flow = Outer(*button);
    button.reset();
    EXPECT_EQ(log, "abBA");
    EXPECT_FALSE(flow.Running());
}

TEST_F(FlowTest, StopsItself) {
    HandlerList<> next;
    Flow flow;
    const auto run = [&]() -> Task<> {
        Shown shown(log, 'a');
        co_await Next(next);
        flow.Stop();
        // A flow that stops itself runs on to its next co_await, so the dot is still written.
        // There it ends, with the A and without the exclamation mark.
        log += '.';
        co_await NextFrame();
        log += '!';
    };
    flow = Flow(run());
    next();
    loop.Step(0.1);
    EXPECT_EQ(log, "a.A");
}

TEST_F(FlowTest, WhicheverComesFirst) {
    HandlerList<> one, other;
    int which = -1;
    const auto run = [&]() -> Task<> { which = co_await Either(Inner(one), Inner(other)); };
    Flow flow = run();
    other();
    loop.Step(0.1);
    EXPECT_EQ(which, 1);
    // Both start, the second ends by its own event, and the first is dropped because it lost.
    EXPECT_EQ(log, "bbBB");
}

struct Listener : Component {
    std::string heard;
    Task<> Hear() {
        for (const std::string word :
             {"a word that is too long to be kept in place", "another one of that kind"}) {
            // The condition refers to the word in this coroutine's loop, which has to stay in
            // place during the wait.
            co_await Heard<Said>(*this, [&](const Said& said) { return said.word == word; });
            heard += '.';
        }
    }
};
TEST_F(FlowTest, HearsWhatItWaitsFor) {
    auto& listener = root->Create<Listener>();
    listener.Hear();
    listener.Fire(Said{"another one of that kind"});
    EXPECT_EQ(listener.heard, "");
    listener.Fire(Said{"a word that is too long to be kept in place"});
    listener.Fire(Said{"another one of that kind"});
    EXPECT_EQ(listener.heard, "..");

    Flow early = Heard<Said>(listener);
    listener.Fire(Said{});
    EXPECT_FALSE(early.Running());
}

// What a component's own coroutine awaits ends with it; what it asks of somebody else goes on.
struct Waiting : Component {
    HandlerList<> next;
    std::string log;
    Task<> Wait() {
        co_await Next(next);
        log += '.';
    }
    Task<> Ask(Waiting& other) { co_await other.Wait(); }
};
TEST_F(FlowTest, StopsWhatItsOwnObjectAwaits) {
    auto &asking = root->Create<Waiting>(), &asked = root->Create<Waiting>();
    // In the first round the component awaits its own Wait, which ends with the flow; in the
    // second the other's Wait goes on and writes its dot.
    for (Waiting* other : {&asking, &asked}) {
        Flow flow = asking.Ask(*other);
        flow.Stop();
        other->next();
    }
    EXPECT_EQ(asking.log, "");
    EXPECT_EQ(asked.log, ".");
}

}  // namespace
}  // namespace Engine
