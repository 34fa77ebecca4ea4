/*
 * Plays the world's camera through touches, signals and direct calls, then reads back distance,
 * yaw, target and viewport positions. The fixture logs in before a test body runs, so the tests
 * start in a running world. Time passes only through Step and Run, so a gesture or a call is
 * followed by enough game time to settle before the result is read. Most results are compared with
 * a value taken earlier in the same test, not with a fixed one.
 */
#include "engine/device/StoredSettings.h"
#include "engine/ui/Gestures.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/WorldTapIndicatorRenderer.h"
#include "world/effects/FullScreenDim.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

struct CameraTest : PlayedWorld {
    CameraTest() { LogIn(); }
    CameraOrbitController& Orbit() { return The<CameraOrbitController>(); }
    // Two fingers that move apart or together in so many frames, by that factor altogether.
    void Pinch(float factor, int frames) {
        auto& input = *game->game.ui.input;
        const glm::vec2 middle(540, 900);
        // Both fingers go in as one batch and one frame follows, so the gap between them changes
        // once per step and never with one finger ahead of the other.
        const auto send = [&](PointerEvent::Phase phase, float apart) {
            input.Handle(std::vector<InputEvent>{PointerEvent{1, middle - glm::vec2(apart, 0), phase},
                                                 PointerEvent{2, middle + glm::vec2(apart, 0), phase}});
            game->Step(1.0 / 60);
        };
        send(PointerEvent::Phase::Began, 100);
        // The gap grows by the same ratio in each frame. With factor 2 over 4 frames the fingers
        // stand 119, 141, 168 and 200 from the middle.
        for (int frame = 1; frame <= frames; ++frame)
            send(PointerEvent::Phase::Moved, 100 * std::pow(factor, float(frame) / float(frames)));
        // They lift where the last move left them, so letting go adds no zoom of its own.
        send(PointerEvent::Phase::Ended, 100 * factor);
    }
};

TEST_F(CameraTest, PinchingZoomsAsFarAsTheFingersGo) {
    game->Run(4);  // until the quests have told their news
    // The same pinch in 4 and in 40 frames has to end at the same distance: the gap counts, not
    // the number of events.
    for (const int frames : {4, 40}) {
        const float before = Orbit().Distance();
        Pinch(2, frames);
        EXPECT_NEAR(Orbit().Distance(), before / 2, 1) << frames;
        Pinch(0.5f, frames);
        EXPECT_NEAR(Orbit().Distance(), before, 2) << frames;
    }
    // Far more than the range allows, so the distance has to stop exactly at its lower limit,
    // where the zoom reads 0 percent.
    Pinch(50, 40);
    EXPECT_EQ(Orbit().Distance(), Orbit().settings.MinDistance);
    EXPECT_EQ(Orbit().PercentZoom(), 0);
}

TEST_F(CameraTest, OneFingerTurnsTapsAndZooms) {
    auto& input = *game->game.ui.input;
    const auto send = [&](PointerEvent::Phase phase, glm::vec2 at) {
        input.Handle(std::vector<InputEvent>{PointerEvent{1, at, phase}});
        game->Step(1.0 / 60);
    };
    // Leaves the finger down. The caller sends Ended, or looks at the camera first while the
    // finger still holds.
    const auto drag = [&](glm::vec2 from, glm::vec2 to) {
        send(PointerEvent::Phase::Began, from);
        for (int frame = 1; frame <= 20; ++frame)
            send(PointerEvent::Phase::Moved, glm::mix(from, to, float(frame) / 20));
    };
    const auto rings = [&] { return game->game.loop.FindAll<WorldTapIndicatorRenderer>().size(); };
    game->Run(1);
    const float yaw = Orbit().XDeg(), distance = Orbit().Distance();
    // A quarter around the player, clockwise: the world follows the finger.
    drag({540, 600}, {900, 960});
    send(PointerEvent::Phase::Ended, {900, 960});
    game->Run(1);
    // The remainder brings the difference into -180 to 180. A turn from 10 to 280 would otherwise
    // count as 270 instead of -90.
    EXPECT_NEAR(std::remainder(Orbit().XDeg() - yaw, 360), -90, 6);
    // Compared exactly: turning with one finger must not touch the distance at all, and a drag
    // must not count as a tap on the ground either.
    EXPECT_EQ(Orbit().Distance(), distance);
    EXPECT_EQ(rings(), 0u);

    const glm::vec2 ground(700, 1250);
    send(PointerEvent::Phase::Began, ground);
    send(PointerEvent::Phase::Ended, ground);
    EXPECT_EQ(rings(), 1u);
    const float turned = Orbit().XDeg();
    // Begins right after the tap and in the same place, so this touch is the second of a double
    // tap and moving it zooms instead of turning.
    drag(ground, ground - glm::vec2(0, 300));
    EXPECT_GT(Orbit().Distance(), distance * 1.4f) << "a second tap that stays down";
    send(PointerEvent::Phase::Ended, ground - glm::vec2(0, 300));
    // Exact again, as the zooming finger must leave the yaw alone.
    EXPECT_EQ(Orbit().XDeg(), turned);
    game->Run(1.5);
    EXPECT_EQ(rings(), 0u);
}

TEST_F(CameraTest, LooksAtPlacesAndComesBack) {
    game->Run(1);
    Orbit().StopFollowingCompass();
    // More than a full turn, to see that the yaw is brought back into one: 370 - 360 = 10.
    Orbit().SetXDeg(370);
    game->Run(1);
    EXPECT_NEAR(Orbit().XDeg(), 10, 0.01f);
    const float distance = Orbit().Distance();
    Node& place = game->game.Scene().Get<Node>().AddChild("Place");
    place.SetPosition({50, 0, 20});
    Fire(SettlementInteractionOpened{.Transform = place});
    game->Run(2);
    EXPECT_NEAR(Orbit().Distance(), 64, 0.1f);
    EXPECT_LT(glm::distance(Orbit().currentTarget->Position(), place.Position()), 0.1f);
    // While a settlement is open the player can't turn the camera, and closing it has to bring
    // back both the distance and the yaw from before.
    EXPECT_FALSE(Orbit().CanRotate());
    Fire(SettlementInteractionClosed{});
    game->Run(3);
    EXPECT_NEAR(Orbit().Distance(), distance, 0.1f);
    EXPECT_NEAR(Orbit().XDeg(), 10, 0.01f);
    EXPECT_TRUE(The<CameraFocus>().IsCameraReset());
}

TEST_F(CameraTest, WhatItLooksAtStaysInThePictureWhileThePlayerWalksOn) {
    Node& place = game->game.Scene().Get<Node>().AddChild("Place");
    place.SetPosition({50, 0, 20});
    Fire(SettlementInteractionOpened{.Transform = place});
    // The player moves on for eight seconds after the place was opened. Both positions are read
    // only afterwards, so what counts is that the target is still at the place by then.
    game->outside.plugin.Walk(1.4, 0);
    game->Run(8);
    EXPECT_LT(glm::distance(Orbit().currentTarget->Position(), place.Position()), 0.5f);
}

TEST_F(CameraTest, ComesBackToWhereThePlayerLookedFrom) {
    constexpr float kWide = 900;
    // ZoomBy multiplies the distance, so this factor leads to 900 from wherever the camera stands;
    // from 300 it would be 3.
    Orbit().ZoomBy(kWide / Orbit().Distance());  // with the wheel, say
    game->Run(1);
    // Saves at this very moment and reads back what was stored, so two calls show whether a zoom
    // in between got into the settings.
    const auto saved = [&] {
        Orbit().SaveZoom();
        return game->game.device.Get<StoredSettings>().GetFloat(CameraOrbitController::kSavedZoom);
    };
    const float zoom = saved();
    EXPECT_GT(zoom, 0.5f);
    Node& place = game->game.Scene().Get<Node>().AddChild("Place");
    Fire(SettlementOpened{.Transform = place});
    // Zooms while the settlement is open. That must change neither the stored zoom nor the
    // distance to which the camera returns.
    Orbit().ZoomBy(0.1f);
    game->Run(1);
    EXPECT_EQ(saved(), zoom) << "that was the town's";
    Fire(SettlementClosed{});
    game->Run(3);
    EXPECT_NEAR(Orbit().Distance(), kWide, 1);
}

TEST_F(CameraTest, FramesAThingWhereItIsWanted) {
    const glm::vec3 thing(10, 5, 10);
    int done = 0;
    auto& focus = The<CameraFocus>();
    focus.FrameTarget(thing, {0.3f, 0.7f}, 40, -25, 30, 1, {}, [&] { ++done; });
    game->Run(1.5);
    // Exactly once: a callback that ran again in a later frame would show here.
    EXPECT_EQ(done, 1);
    const glm::vec3 seen = Orbit().Camera().WorldToViewport(thing);
    EXPECT_NEAR(seen.x, 0.3f, 0.03f);
    EXPECT_NEAR(seen.y, 0.7f, 0.03f);
    focus.SetWorldViewControls();
    game->Run(3);
    // With the usual controls back, the world's origin lies in the middle again from left to
    // right.
    EXPECT_NEAR(Orbit().Camera().WorldToViewport({}).x, 0.5f, 0.01f);
}

TEST_F(CameraTest, DimComesAndGoes) {
    using State = FullScreenDim::FadeState;
    auto& dim = The<FullScreenDim>();
    // Nothing is dimmed yet, so fading out has to leave the state as it is instead of starting a
    // fade.
    dim.FadeOut(1);
    EXPECT_EQ(dim.State(), State::Disabled);
    dim.FadeIn(0.5f);
    game->Run(1);
    EXPECT_EQ(dim.State(), State::Faded);
    // Already faded, so another fade in with a colour of its own must not fall back to an earlier
    // state, not even for a frame.
    dim.FadeIn(kBlack, 1, 0.5f);
    EXPECT_EQ(dim.State(), State::Faded);
    // Both calls come without a frame between them; the later one has to win.
    dim.FadeOut(0.5f);
    dim.FadeIn(0.5f);
    game->Run(1);
    EXPECT_EQ(dim.State(), State::Faded);
    dim.FadeOut(0.5f);
    game->Run(1);
    EXPECT_EQ(dim.State(), State::Disabled);
}

}  // namespace
}  // namespace Orvex
