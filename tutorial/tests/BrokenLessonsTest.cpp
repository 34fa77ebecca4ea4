/*
 * Breaks off lessons at different lines and checks that nothing of them stays. For each row of the
 * table the fixture logs in, lets other news pass and keeps State() in before. The test then
 * begins the lesson anew in each round, answers one line more than in the last, goes home and
 * compares State() with before. It is done when a lesson has reached its end or doesn't begin
 * again.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/screens/ScreenHistoryManager.h"
#include "economy/EconomySignals.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "guide/QuestChainController.h"
#include "standins/PlayedGame.h"
#include "standins/Story.h"
#include "tutorial/lessons/MapLessons.h"
#include "tutorial/map/NpcIntro.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraOrbitController.h"
#include "world/objects/MapTutorials.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Stage.h"

namespace Orvex {
namespace {

struct BrokenLessonsTest;

// From where it begins, the number of a quest of the story or 0 for who knows the old one, and how, unless
// that is by itself.
struct Lesson {
    const char* name;
    size_t story;
    void (*begin)(BrokenLessonsTest& test);
};

struct BrokenLessonsTest : testing::TestWithParam<Lesson> {
    BrokenLessonsTest() {
        // Picks the player: a story number tells the story up to there, 0 logs in with the listed
        // introductions.
        const size_t story = GetParam().story;
        if (story)
            StandIns::TellStory(game, story);
        else
            game.LogIn({"INTRO_TUTORIAL_V2", "TOTEMS_INTRO", "HOMETOWN_INTRO", "EXPLORER_POINTS_INTRO"});
        game.Step();
        // Lives until the constructor ends, so a lesson that begins by itself is held back while
        // before is taken and can start afterwards.
        std::optional<Tutorial> quiet;  // other news first
        if (!GetParam().begin) quiet.emplace(The<MapLessons>());
        // 16 times half a second, 8 s in all, with at most one button pressed each time;
        // laterButton goes first if both can be pressed.
        for (int i = 0; i < 16; ++i) {
            game.Run(0.5);
            for (const char* button : {"laterButton", "openButton"})
                if (game.ui.CanPress(button)) {
                    game.ui.Press(button);
                    break;
                }
        }
        before = State();
    }

    template <class Signal>
    void Fire(const Signal& signal) {
        game.game.device.SignalsFor<Signal>().Fire(signal);
    }
    void Open(const std::string& screen) { Fire(OpenScreenSignal{screen}); }
    template <class T>
    T& The() {
        // Throws if there is none, so the test fails here and doesn't read past the list.
        return *game.game.loop.FindAll<T>().at(0);
    }

    // What a player would notice if a lesson left something behind.
    std::string State() {
        // Canvases with these names may appear during a lesson and stay, so they are left out of
        // the comparison.
        static const std::set<std::string> kMadeOnce{"TutorialHandSequencer", "rewards", "effects",
                                                     "FriendToast"};
        std::string state = game.ui.CanPress("backpackButton") ? "" : "no buttons ";
        for (const Canvas* canvas : game.game.loop.FindAll<Canvas>())
            if (!kMadeOnce.contains(canvas->Host().Name())) state += canvas->Host().Name() + " ";
        for (const std::string& screen : The<ScreenHistoryManager>().ScreenHistory()) state += screen + " ";
        const auto& orbit = The<CameraOrbitController>();
        // Rounded to whole units, so that a tiny drift of the camera isn't taken for a change.
        const glm::ivec3 eye(glm::round(orbit.Camera().Host().Position()));
        for (const int value : {eye.x, eye.y, eye.z, int(orbit.State()), int(The<Sight>().Holds(~0)),
                                int(game.game.loop.FindAll<Stage>().size())})
            state += std::to_string(value) + " ";
        return state;
    }

    // The banner counts as well, as it can be there while no Tutorial is running.
    bool IsTeaching() { return Tutorial::IsRunning() || game.ui.Visible("banner"); }
    // Presses one button at most, so that one call answers one line.
    bool Answer() {
        for (const char* answer : {"customButton", "continueButton"})
            if (game.ui.CanPress(answer)) return game.ui.Press(answer), true;
        return false;
    }
    // Until so many lines are said, or the lesson waits for something else.
    void Listen(int lines) {
        // Rounds without an answer, 0.2 s each: after 8 s the lesson is taken to wait for
        // something other than a button. Each answer starts the count again.
        constexpr int kPatience = 40;
        for (int idle = 0; lines > 0 && IsTeaching() && idle < kPatience; game.Run(0.2))
            Answer() ? void((--lines, idle = 0)) : void(++idle);
    }
    // By whatever way.
    void GoHome() {
        while (The<ScreenHistoryManager>().CurrentScreenId() != kWorldView) {
            Fire(GoBackScreenSignal{});
            game.Run(0.1);
        }
        game.Run(1);
        if (!IsTeaching()) return;
        Open("Settings");  // what is said on the map goes with the next screen
        game.Run(1);
        Fire(GoBackScreenSignal{});
    }

    StandIns::PlayedGame game;
    std::string before;
};

TEST_P(BrokenLessonsTest, LeaveNothing) {
    // Round 0 breaks off before any answer, round 1 after one line, up to 11 lines; a longer
    // lesson isn't followed to its end.
    for (int lines = 0; lines < 12; ++lines) {
        if (GetParam().begin) GetParam().begin(*this);
        game.Run(2);
        // Only round 0 has to begin. If a later one doesn't, the lesson isn't given again and
        // there is nothing left to break off.
        if (!IsTeaching()) {
            EXPECT_GT(lines, 0) << "it doesn't begin";
            break;
        }
        Listen(lines);
        // Taken before GoHome, which can end the teaching itself and would hide whether the lines
        // had run out.
        const bool hasEnded = !IsTeaching();
        GoHome();
        // Whatever is taught after coming home is heard out, up to 20 lines, so that it isn't
        // mistaken for something left behind.
        if (IsTeaching()) Listen(20);
        game.Run(5);
        GoHome();  // from a new level, which was told of in between
        game.Run(5);
        ASSERT_EQ(State(), before) << "after line " << lines << (hasEnded ? ", the end" : "");
        if (hasEnded) break;
    }
}

// Cards and Shrub come twice, within the story and as OldCards and OldShrub with 0. The last
// argument makes each row's name part of the test's name, so names must be unique and have only
// letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(
    All, BrokenLessonsTest,
    testing::Values(Lesson{"Hometown", 22, nullptr},
                    Lesson{"Shrub", 11, [](auto& test) { test.Fire(ShrubTutorialDue{}); }},
                    Lesson{"Person", 19, [](auto& test) { test.Fire(NpcIntroDue{}); }},
                    Lesson{"Cards", 19, [](auto& test) { test.Open("DevCardInventory"); }},
                    Lesson{"Research", 8, [](auto& test) { test.Open("ResearchCardView"); }},
                    Lesson{"ResourceCenter", 12, [](auto& test) { test.Open("ResourceCenterTutorial"); }},
                    Lesson{"ExplorerPoints", 17,
                           [](auto& test) { test.Fire(QuestStarted{MainQuestIds.RESOURCE_GARDENS_4}); }},
                    Lesson{"Achievements", 21, [](auto& test) { test.Open("PlayerProfile"); }},
                    Lesson{"Totem", 12, [](auto& test) { test.Fire(TotemTutorialDue{}); }},
                    Lesson{"OldCards", 0, [](auto& test) { test.Open("DevCardInventory"); }},
                    Lesson{"OldShrub", 0, [](auto& test) { test.Fire(ShrubTutorialDue{}); }}),
    [](const auto& row) { return row.param.name; });

}  // namespace
}  // namespace Orvex
