/*
 * Checks animators, timelines, clip lookup and smoothing by stepping a frame loop by hand, without
 * real time. The fixture builds a small node tree with a board, files JSON clips under the board's
 * name and writes the animator's events into one string. Tests move time with Frames and compare
 * what Taken returns, so both the order and the number of events count. Sounds are checked through
 * the list of posted audio events instead.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/audio/Audio.h"
#include "engine/core/Node.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Smooth.h"
#include "engine/motion/Timeline.h"

using namespace Engine;

namespace {

// The clips in the fixture are filed under this type's name, and the track in TracksMoveParts
// finds its part by the slot name "panel".
struct Board : Component {
    Slot<Animator> animator{this, "animator"};
    Slot<Node> panel{this, "panel"};
    Slot<Timeline> timeline{this, "timeline"};
};

// Two components with the same short name, told apart only by the struct around them.
struct Shop {
    struct Row : Component {};
};
struct Bank {
    struct Row : Component {};
};

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        scope.Single<ClipLibrary>();
        // Open lists its events out of order on purpose of the checks: they are expected by time,
        // 0.25 before 0.5, and "Opened", which has no time, at the end of the clip.
        scope.Get<ClipLibrary>().Add("Board", nlohmann::json::parse(R"({
            "start": "Idle",
            "clips": {
                "Idle": {"length": 1, "loop": true, "events": [{"at": 0, "name": "Tick"}]},
                "Open": {"length": 1, "next": "Idle", "events": [
                    {"at": 0.5, "name": "Load", "text": "3"}, {"name": "Opened"}, {"at": 0.25, "name": "Load"}]},
                "Grow": {"length": 2, "speed": "Direction", "events": [{"at": 0.5, "name": "Half"}]},
                "Talk": {"length": 4, "events": [
                    {"at": 0, "length": 1, "name": "Hello"}, {"at": 1, "length": 1, "name": "How"},
                    {"at": 2, "length": 2, "name": "Bye", "text": "x", "wait": true}]}
            },
            "transitions": [
                {"from": "Idle", "to": "Open", "when": "Open"}, {"from": "Open", "to": "Closed", "when": "Kind=2"}]
        })"));
        board = &root->Create<Board>();
        animator = board->animator.Get();
        for (const char* name : {"Tick", "Load", "Opened", "Half", "HideFinished"})
            animator->Event(name).Add([this, name](const std::string& text) { order += name + text + ' '; });
    }
    // With the default quarter of a second, four frames make one second, the length of Idle and
    // Open.
    void Frames(int count, double seconds = 0.25) {
        for (int i = 0; i < count; ++i) loop.Step(seconds);
    }
    // Empties the log too, so each check sees only what came since the last one.
    std::string Taken() { return std::exchange(order, ""); }

    // Order matters here: the scope is built on the loop and the root on the scope, and they are
    // destroyed the other way round.
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
    Board* board;
    Ref<Animator> animator;
    std::string order;
};

}  // namespace

TEST_F(AnimatorTest, StatesTransitionsAndEvents) {
    animator->stateEntered.Add([this](const std::string& state, int) { order += "+" + state + ' '; });
    animator->stateExited.Add([this](const std::string& state, int) { order += "-" + state + ' '; });
    Frames(5);
    // Five frames are 1.25 seconds of a looping one-second clip, so Tick at 0 comes twice and the
    // normalized time counts on beyond 1.
    EXPECT_EQ(Taken(), "+Idle Tick Tick ");
    EXPECT_FLOAT_EQ(animator->NormalizedTime(), 1.25f);
    animator->SetTrigger("Open");
    Frames(1);
    EXPECT_EQ(Taken(), "-Idle +Open Load ");
    Frames(1, 2);  // one long frame skips nothing
    EXPECT_EQ(Taken(), "Load3 Opened -Open +Idle ");
    Frames(1);
    EXPECT_EQ(animator->State(), "Idle");  // the trigger is used up

    // Starts halfway through Open, where Kind=2 leads on to Closed, a state without a clip.
    animator->Play("Open", 0, 0.5f);
    animator->SetInteger("Kind", 2);
    Frames(1);
    EXPECT_EQ(animator->State(), "Closed");
}

TEST_F(AnimatorTest, AStateNobodyDescribedStillEnds) {
    bool hidden = false;
    // Captures nothing and takes what it needs as parameters, since captures would live in the
    // lambda and not in the coroutine. The references must still be valid when it resumes.
    auto hide = [](Owner&, Animator& animator, bool& hidden) -> Task<> {
        co_await animator.PlayToEnd("Hide");
        hidden = true;
    };
    hide(*root, *animator, hidden);
    Frames(1);
    EXPECT_FALSE(hidden);
    Frames(2);
    EXPECT_TRUE(hidden);
    EXPECT_EQ(Taken(), "HideFinished ");
    // No transition mentions Show, yet the trigger enters a state of that name at once, without a
    // frame.
    animator->SetTrigger("Show");
    EXPECT_EQ(animator->State(), "Show");
}

TEST_F(AnimatorTest, RunsBackwardsStopsAtEventsAndStepsByHand) {
    animator->SetEnabled(false);
    animator->SetFloat("Direction", -1);
    animator->Play("Grow");
    // With a negative speed the clip begins at its end.
    EXPECT_EQ(animator->NormalizedTime(), 1);
    HandlerId stop = animator->Event("Half").Add([&] { animator->speed = 0; });
    Frames(10);
    EXPECT_EQ(animator->NormalizedTime(), 1);
    // Going back 1.75 from 2 would end at 0.25 seconds, normalized 0.125. The handler sets the
    // speed to 0 at the event, so it stays at 0.5 seconds, which is 0.25 of the length.
    animator->Step(1.75f);
    EXPECT_EQ(Taken(), "Half ");
    EXPECT_EQ(animator->NormalizedTime(), 0.25f);
    animator->speed = 1;
    animator->Event("Half").Remove(stop);
    // Runs on to the start and stays there; Half, where it stood, is not announced again.
    animator->Step(10);
    EXPECT_EQ(animator->NormalizedTime(), 0);
    EXPECT_EQ(Taken(), "");

    animator->SetEnabled(true);
    // Destroys the animator's own tree from inside one of its events. `board` must not be used
    // after this; `animator` can still be tested because it is a Ref.
    animator->Event("Opened").Add([&] { board->Host().DestroyNow(); });
    animator->Play("Open");
    Frames(4);
    EXPECT_FALSE(animator);
}

TEST_F(AnimatorTest, HidingForgetsTheStateUnlessKept) {
    Frames(1);
    for (bool keep : {true, false}) {
        animator->keepStateOnDisable = keep;
        animator->Play("Grow");
        board->Host().SetActive(false);
        board->Host().SetActive(true);
        Frames(1);
        // Without `keepStateOnDisable` the animator is back in the start state of the board's
        // clips.
        EXPECT_EQ(animator->State(), keep ? "Grow" : "Idle");
    }
}

TEST(ClipLibraryTest, NoTwoClassesShareTheirClips) {
    const TestFolder folder;
    // The file name carries the outer struct as well, so Bank::Row must find nothing in it.
    Files::Write(folder / "clips/economy/Shop.Row.json", R"({"clips": {"Shine": {"length": 3}}})");
    FrameLoop loop;
    Container scope(loop);
    scope.Single<Files>(std::filesystem::path(folder), std::filesystem::path(folder));
    scope.Single<ClipLibrary>();
    const auto root = Node::MakeRoot(scope, "root");
    const auto count = [&](Component& row) {
        return scope.Get<ClipLibrary>().For(row.Host()).clips.clips.size();
    };
    EXPECT_EQ(count(root->Create<Shop::Row>()), 1u);
    EXPECT_EQ(count(root->Create<Bank::Row>()), 0u);
}

TEST_F(AnimatorTest, ClipsPlaySounds) {
    scope.Single<Files>(testing::TempDir());
    scope.Single<Audio>();
    scope.Get<ClipLibrary>().Add("Board", nlohmann::json::parse(R"({"clips": {
        "Roll": {"length": 1, "loop": true, "events": [
            {"at": "enter", "name": "AudioEvent", "text": "play_hit", "switch": {"hit_type": "water"}},
            {"at": "exit", "name": "AudioEvent", "text": "play_land"},
            {"at": 0.5, "name": "PlayAudioEvent", "text": "bump"}]},
        "Land": {"length": 1, "events": [{"at": 0.1, "name": "AudioEvent", "text": "play_a"},
                                         {"at": 0.1, "name": "AudioEvent", "text": "play_b"},
                                         {"at": 0.15, "name": "AudioEvent", "text": "play_c"}]},
        "Film": {"length": 1, "events": [{"at": 0, "name": "AudioEvent", "text": "play_bell", "delay": 0.6}]}}})"));
    auto& audio = scope.Get<Audio>();
    // Keeps its place in the list between calls and returns only new posts. A star marks those
    // posted on the board's own node.
    auto posted = [&, taken = size_t(0)]() mutable {
        std::string events;
        for (; taken < audio.LastPosted().size(); ++taken) {
            const auto& [event, node] = audio.LastPosted()[taken];
            events += event + (node == &board->Host() ? "* " : " ");
        }
        return events;
    };
    Animator& rolling = board->Host().Add<Animator>();
    rolling.Play("Roll");
    // The enter event is posted by Play itself, before any frame.
    EXPECT_EQ(posted(), "play_hit* ");
    EXPECT_EQ(audio.Switch("hit_type", &board->Host()), "water");
    Frames(8);
    // Two seconds are two rounds, so the event at 0.5 comes twice. The text "bump" is posted as
    // "play_bump", and not on the board's node.
    EXPECT_EQ(posted(), "play_bump play_bump ");
    rolling.Play("Rest");
    EXPECT_EQ(posted(), "play_land* ");

    rolling.Play("Land");
    // All three events lie within the first quarter of a second, yet they are posted one per
    // frame, in order.
    for (const char* one : {"play_a* ", "play_b* ", "play_c* ", ""}) {
        Frames(1);
        EXPECT_EQ(posted(), one);
    }

    Timeline& film = board->Host().Add<Timeline>();
    film.Play("Film", Timeline::Wrap::Loop);
    // Half a second is still short of the delay of 0.6.
    Frames(2);
    EXPECT_EQ(posted(), "");
    Frames(10);
    // The film starts again after 1 and 2 seconds, but the timeline plays an event's sound only
    // the first time.
    EXPECT_EQ(posted(), "play_bell* ");
}

TEST_F(AnimatorTest, TracksMoveParts) {
    Clip clip{.name = "Slide", .length = 1};
    clip.tracks.push_back(
        {"panel", Clip::Property::Position, {0, 0, 0, 0}, {8, 0, 0, 0}, 0.25f, 0.75f, Ease::Linear});
    board->timeline->Play(clip, Timeline::Wrap::Hold);
    Frames(2);
    // At 0.5 seconds the track from 0.25 to 0.75 is half done: 8 * 0.5 = 4.
    EXPECT_FLOAT_EQ(board->panel->LocalPosition().x, 4);
    // Goes well past the end of the clip; Hold keeps the last pose.
    Frames(5);
    EXPECT_EQ(board->panel->LocalPosition().x, 8);
}

TEST_F(AnimatorTest, TimelineAnnouncesEachEventOnceAndStaysWhereItIsPaused) {
    Timeline& timeline = *board->timeline;
    timeline.reached.Add([&](const Clip::Event& event) {
        order += event.name + ' ';
        if (event.name != "Hello") timeline.Pause();
    });
    int stops = 0;
    timeline.stopped.Add([&] { ++stops; });
    ASSERT_TRUE(timeline.Play("Talk"));
    Taken();
    // Keeps the animator's Tick out of the shared log.
    animator->SetEnabled(false);
    // One step of 1.9 seconds meets Hello at 0 and How at 1, where the handler pauses; the other
    // 0.9 seconds are dropped.
    Frames(1, 1.9);
    EXPECT_EQ(Taken(), "Hello How ");
    EXPECT_EQ(timeline.Time(), 1);
    timeline.SetTime(2);
    timeline.Evaluate();
    EXPECT_EQ(Taken(), "Bye ");
    EXPECT_TRUE(timeline.Find("Bye")->data->at("wait").get<bool>());
    timeline.SetTime(0.5f);  // back into the first line
    timeline.Evaluate();
    // The second call is still inside Hello and must announce nothing.
    timeline.Evaluate();
    EXPECT_EQ(Taken(), "Hello ");
    // Bye lasts from 2 to 4 and its end does not belong to it, so the last moment only stops the
    // timeline.
    timeline.SetTime(timeline.Length());
    timeline.Resume();
    Frames(1);
    EXPECT_FALSE(timeline.Playing());
    EXPECT_EQ(stops, 1);
    EXPECT_EQ(Taken(), "");
}

TEST(SmoothTest, ArrivesWithoutSwingingBeyondWhateverTheSteps) {
    for (float delta : {0.01f, 0.1f, 1.0f}) {
        float value = 0, velocity = 0, time = 0;
        for (; time < 3; time += delta) {
            float next = SmoothDamp(value, 10, velocity, 0.5f, delta);
            EXPECT_GE(next, value);
            EXPECT_LE(next, 10);
            value = next;
        }
        // Three seconds are six times the smoothing time, enough to come this close even in steps
        // of a whole second.
        EXPECT_NEAR(value, 10, 0.01f) << delta;
    }
    float velocity = 0;
    // At most 5 a second for 0.1 seconds allows 0.5, however far the target is.
    EXPECT_LT(SmoothDamp(0, 1000, velocity, 1, 0.1f, 5), 0.5f);
    velocity = 0;
    float angle = SmoothDampAngle(350, 10, velocity, 0.5f, 0.1f);
    EXPECT_GT(angle, 350);
    // The short way from 350 to 10 leads up to 370, not down through 180.
    EXPECT_LT(angle, 370);
}
