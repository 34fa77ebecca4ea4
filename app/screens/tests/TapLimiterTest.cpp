/*
 * Checks the gate that holds back taps for a moment and the components that use it or listen to
 * pointers. What happens is gathered in one string: '+' when taps are let through again, '-' when
 * they are shut off, and the name of each clicked button. Heard returns that string and empties
 * it, so every check sees only what came since the last one, in order.
 */
#include "app/screens/ClickLimiter.h"
#include "app/screens/DetectPointerOver.h"
#include "app/screens/ReadBackgroundInputEventListener.h"
#include "app/screens/SecondTapGuard.h"
#include "app/screens/TouchGesture.h"
#include "app/screens/tests/ScreenTest.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using LimitMode = TapLimiter::LimitMode;

class TapLimiterTest : public ScreenTest {
protected:
    TapLimiterTest() {
        Hear<TapLimiter::TapReadyUpdated>([this](auto& signal) { _heard += signal.Enabled ? '+' : '-'; });
        _canvas = &_root->AddChild("canvas");
        _canvas->Add<Canvas>();
        _canvas->Add<Column>();
    }
    Button& Make(const char* name) {
        auto& button = _canvas->AddChild(name).Add<Button>();
        button.Clicked.Add([this, name] { _heard += name; });
        return button;
    }
    // Without waiting for the gate.
    void Press(const Button& button) {
        glm::vec2 at = button.Transform().WorldArea().Center();
        // Areas count y from the bottom and pointers from the top of a screen 1920 high, so 100
        // becomes 1820.
        at.y = 1920 - at.y;
        // Goes straight to the input, down and up with no frame in between.
        Input().Handle(PointerEvent{-1, at, PointerEvent::Phase::Began});
        Input().Handle(PointerEvent{-1, at, PointerEvent::Phase::Ended});
    }
    std::string Heard() { return std::exchange(_heard, ""); }

    std::string _heard;
    Node* _canvas;
};

TEST_F(TapLimiterTest, WhatCantBeTakenBackWaitsForAFingerThatHasPaused) {
    Button& button = Make("a");
    Run(0.1);
    auto& guard = button.Host().Add<SecondTapGuard>();
    // Taps in a hurry: the next one comes 0.4 s after the last, which is no pause to the guard.
    const auto insist = [&](int taps) {
        for (int i = 0; i < taps; ++i) {
            Press(button);
            Run(0.4);
        }
        return Heard();
    };
    guard.Await();
    EXPECT_FALSE(button.LooksResting()) << "to those who don't hurry it doesn't change";
    // The "+" is left from the start of the limiter. None of the four taps reaches the button.
    EXPECT_EQ(insist(4), "+");
    EXPECT_TRUE(button.LooksResting());
    // Together with the 0.4 s after the last tap this is pause enough, and it still ends before
    // the two seconds are over.
    Run(0.3);
    EXPECT_FALSE(button.LooksResting());
    EXPECT_EQ(insist(1), "a");
    guard.Await();
    // The sixth tap comes five waits after the first, just over two seconds, and is let through
    // without any pause.
    EXPECT_EQ(insist(6), "a") << "after two seconds";
}

TEST_F(TapLimiterTest, FreezesTheUiForAMoment) {
    Button& button = Make("a");
    // The limiter starts shut and opens within the first frames.
    EXPECT_FALSE(Taps().IsTapReady());
    Run(0.1);
    EXPECT_EQ(Heard(), "+");
    EXPECT_TRUE(Taps().TakeTap());
    EXPECT_FALSE(Taps().TakeTap());
    Press(button);
    // Exactly eight steps of 1/32 s, so the clock stands right on the end of the freeze and the
    // press is still lost.
    Run(0.25);  // the clock has to be past it
    Press(button);
    EXPECT_EQ(Heard(), "");
    Run(0.04);
    Press(button);
    EXPECT_EQ(Heard(), "+a");

    // A paused game must not hold the gate shut, as it goes by real time.
    _loop.clock.scale = 0;
    Taps().TakeTap();
    Run(0.3);
    Press(button);
    EXPECT_EQ(Heard(), "+a");
}

TEST_F(TapLimiterTest, WaitsForAScreenButNotForEver) {
    Button& button = Make("a");
    Run(0.1);
    // Shuts the gate on behalf of the sender and shows that a tap after eight seconds still goes
    // nowhere. The call of Heard drops what came before.
    auto wait = [&](Owner& sender) {
        Run(0.1);
        Heard();
        Taps().DelayUntilScreenOpen(LimitMode::All, sender);
        Run(8);
        Press(button);
        EXPECT_EQ(Heard(), "");
    };
    wait(*_root);
    // Any screen that opens ends the wait, and nothing is logged.
    Fire(OpenScreenSignal{"Any"});
    Run(0.1);
    EXPECT_EQ(Heard(), "+");
    wait(*_root);
    // Past ten seconds in all, the limiter gives up by itself and logs it.
    Run(2.1);
    EXPECT_EQ(Heard(), "+");
    {
        // Ends with the block while it is being waited for, which opens the gate and logs the same
        // line.
        Owner loader;
        wait(loader);
    }
    Run(0.1);
    Press(button);
    EXPECT_EQ(Heard(), "+a");
    EXPECT_THAT(_lines, ElementsAre("the awaited screen did not open", "the awaited screen did not open"));
}

TEST_F(TapLimiterTest, LimitersSwitchTheirControlsOffTogether) {
    Button &a = Make("a"), &b = Make("b"), &c = Make("c");
    a.Host().Add<ButtonClickLimiter>();
    b.Host().Add<ButtonClickLimiter>().Limit = LimitMode::RespondersExceptSender;
    _canvas->AddChild("empty").Add<ButtonClickLimiter>();
    EXPECT_THAT(_lines, ElementsAre("ButtonClickLimiter on empty has no button!"));
    Run(0.1);
    Heard();
    Press(a);
    _loop.Step(0.1);
    // a and b have limiters and are off together; c has none and still clicks, hence "a-c".
    for (auto* button : {&a, &b, &c}) Press(*button);
    EXPECT_EQ(Heard(), "a-c");
    Run(0.3);
    // Switched off by its screen, not by a limiter. When the limit ends, b must get back its own
    // state and not simply be switched on.
    b.SetInteractable(false);
    Press(a);
    Run(0.3);
    EXPECT_FALSE(b.CanBeUsed());  // as its screen wants it
    b.SetInteractable(true);
    Heard();
    // In this mode b spares itself: a is off for the moment, but b can be pressed again, hence
    // "b-b-".
    Press(b);
    _loop.Step(0.1);
    Press(a);
    Press(b);
    EXPECT_EQ(Heard(), "b-b-");
}

TEST_F(TapLimiterTest, AGroupLimitsAllItsButtons) {
    Button &a = Make("a"), &b = Make("b");
    auto& toggle = _canvas->AddChild("toggle").Add<Toggle>();
    toggle.Host().Add<ToggleClickLimiter>();
    // Added to the canvas, it covers the buttons below, which have no limiters of their own.
    _canvas->Add<ButtonClickLimiterGroup>();
    Run(0.1);
    Press(a);
    EXPECT_FALSE(b.CanBeUsed());
    Run(0.3);
    EXPECT_TRUE(b.CanBeUsed());
    // A change from code trips the limiter as a press would.
    toggle.SetOn(true);
    EXPECT_FALSE(toggle.CanBeUsed());
    EXPECT_TRUE(Input().IsFrozen());
    Run(0.3);
    EXPECT_TRUE(toggle.CanBeUsed());
}

TEST_F(TapLimiterTest, PointersTellWhatTheFingerDoes) {
    auto& area = _canvas->AddChild("area").Add<DetectPointerOver>();
    area.OnTouchEnter.Add([&] { _heard += "in "; });
    area.OnTouchUp.Add([&] { _heard += "up "; });
    area.OnTouchExit.Add([&] { _heard += "out "; });
    Run(0.1);
    Heard();
    _driver->Press("area");
    EXPECT_TRUE(area.WasUp());
    // Once disabled, the area reports nothing: the second press adds no further "in up out ".
    area.enabled = false;
    _driver->Press("area");
    EXPECT_EQ(Heard(), "in up out ");

    auto& list = _canvas->AddChild("list").Add<ScrollView>();
    auto& row = list.Content().AddChild("row").Add<ReadBackgroundInputEventListener>();
    // Higher than the list, so that there is something to scroll.
    row.Transform().SetHeight(5000);
    row.OnPointerDownEvent.Add([&] { _heard += "down "; });
    row.OnPointerUpEvent.Add([&] { _heard += "up "; });
    list.DragBegan.Add([&] { _heard += "list "; });
    // Mostly sideways, so the list doesn't take it and the row hears down and up. The next drag is
    // mostly vertical and goes to the list alone.
    _driver->Drag("list", {200, 20});
    _driver->Drag("list", {20, 200});
    EXPECT_EQ(Heard(), "down up list ");
}

TEST_F(TapLimiterTest, AGestureFollowsOneFingerUntilItSlidesOff) {
    // Claims touches left of 540 for its node, so a finger can slide off it at a known place.
    struct LeftHalf : TouchLayer {
        Node* Hit(glm::vec2 at) override { return at.x < 540 ? &Host() : nullptr; }
    };
    auto& house = _root->AddChild("house");
    house.Add<LeftHalf>();
    auto& gesture = house.Add<TouchGesture>();
    gesture.Touched.Add([&] { _heard += "on "; });
    gesture.Touching.Add([&] { _heard += "."; });
    gesture.Released.Add([&] { _heard += " off "; });
    Run(0.1);
    Heard();
    // One event for each frame, so OnUpdate runs after every one of them.
    auto touch = [&](float x, PointerEvent::Phase phase) {
        Input().Handle(PointerEvent{0, {x, 900}, phase});
        _loop.Step(0.1);
    };
    touch(100, PointerEvent::Phase::Began);
    touch(200, PointerEvent::Phase::Moved);
    touch(800, PointerEvent::Phase::Moved);
    // Coming back with the same finger doesn't start the gesture again; only a new touch does.
    // Traced: "on ." at 100, "." at 200, " off " at 800, nothing at 300, then "on ." for the
    // second touch, whose lifting tells nothing.
    touch(300, PointerEvent::Phase::Moved);
    touch(300, PointerEvent::Phase::Ended);
    touch(100, PointerEvent::Phase::Began);
    touch(100, PointerEvent::Phase::Ended);
    EXPECT_EQ(Heard(), "on .. off on .");
}

}  // namespace
}  // namespace Orvex
