/*
 * Checks the state machine by the trace its actions leave: they add words to one string in the
 * fixture, and comparing that string tests both which actions ran and in what order.
 */
#include "runtime/StateMachine.h"

#include <gtest/gtest.h>

namespace Orvex::Utils {

namespace {

enum class Mood { Happy, Sad, Deep };

struct StateMachineTest : testing::Test {
    auto Say(std::string text) {
        return [this, text] { said += text + " "; };
    }
    // Empties the record as it reads it, so the next check sees only what was said since.
    std::string Said() { return std::exchange(said, {}); }
    std::string said;
    StateMachine<Mood> machine;
};

TEST_F(StateMachineTest, RunsTheActionsInOrder) {
    machine.Update();
    EXPECT_EQ(machine.CurrentState(), std::nullopt);
    machine.AddState(Mood::Happy, Say("+happy"), Say("happy"), Say("-happy"));
    machine.AddState(Mood::Sad);
    machine.ChangeState(Mood::Happy);
    machine.Update();
    machine.ChangeState(Mood::Happy);
    EXPECT_EQ(Said(), "+happy happy -happy +happy ");

    // A second AddState for a known state leaves the first one's actions in force: updating and
    // leaving still say "happy" and "-happy".
    machine.AddState(Mood::Happy, Say("new"));
    machine.Update();
    machine.ChangeState(Mood::Sad);
    machine.ChangeStateWithoutEvents(Mood::Happy);
    EXPECT_EQ(Said(), "happy -happy ");

    EXPECT_THROW(machine.ChangeState(Mood::Deep), std::out_of_range);
    EXPECT_EQ(machine.CurrentState(), Mood::Happy);
}

TEST_F(StateMachineTest, StartsInnerMachinesAnew) {
    StateMachine<int> inner;
    inner.AddState(
        1, Say("+1"), [&] { inner.ChangeState(2); }, Say("-1"));
    inner.AddState(2, Say("+2"), Say("2"), Say("-2"));
    machine.AddState(Mood::Deep, inner, 1);
    machine.ChangeState(Mood::Deep);
    // The first update runs the action of 1, which moves on to 2 and so says "-1 +2"; the second
    // says "2".
    machine.Update();
    machine.Update();
    machine.ChangeState(Mood::Deep);
    EXPECT_EQ(Said(), "+1 -1 +2 2 -2 +1 ");
}

}  // namespace

}  // namespace Orvex::Utils
