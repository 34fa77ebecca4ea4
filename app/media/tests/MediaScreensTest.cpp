/*
 * Runs the music choice and the film screen against real services and a film written to the test's
 * folder. The first test walks through screens in a fixed order, since some results depend on the
 * music left by the screen before. The second plays a film, pauses and resumes it, lets it end,
 * and then ends another run with the back button.
 */
#include "app/media/MusicManager.h"
#include "app/media/VideoController.h"
#include "app/screens/tests/ScreenTest.h"
#include "engine/core/tests/Eventually.h"
#include "engine/device/StoredSettings.h"
#include "engine/video/FilmWriter.h"

namespace Orvex {
namespace {

struct MediaScreensTest : ScreenTest {};

const ShownBy<> kTown{"Town", {.music = MusicStates::Settlement}}, kCard{"Card", {.music = std::nullopt}};

TEST_F(MediaScreensTest, MusicFollowsTheScreen) {
    std::filesystem::copy("content/audio.json", _folder);
    _scope.Single<StoredSettings>(_folder / "settings.json");
    _scope.Single<Audio>();
    _scope.Single<SoundManager>();
    _scope.Single<MusicManager>();
    auto& music = _scope.Get<MusicManager>();
    ASSERT_TRUE(Eventually([&] { Run(0.1); }, [&] { return _scope.Get<SoundManager>().IsReady(); }));
    // 7 is clamped to index 4, whose state is the Level5 checked at the end.
    music.SetSettlementLevel(7);

    // Card names no music and so keeps Settlement from Town, and the second WorldView returns
    // early as the same screen. Town/Instructions is expected to get Town's music.
    const struct {
        const char* screen;
        const char* music;
    } cases[] = {{"WorldView", "MainMenu"},  // it always begins with this one
                 {"WorldView", "MainMenu"},
                 {"Town", "Settlement"},
                 {"Card", "Settlement"},
                 {"AnythingElse", "MapMusic"},
                 {"Town/Instructions", "Settlement"}};
    for (auto [screen, state] : cases) {
        Fire(OpenScreenSignal{screen});
        EXPECT_EQ(_scope.Get<Audio>().State("Music"), state) << screen;
    }
    EXPECT_EQ(_scope.Get<Audio>().State("SettlementLevel"), "Level5");
}

TEST_F(MediaScreensTest, AFilmCanBePausedAndEndsItsScreen) {
    std::filesystem::create_directories(_folder / "films");
    std::string error;
    const auto film = FilmWriter::Create(_folder / "films/INTRO_TUTORIAL.mp4", {32, 32}, 2, error);
    ASSERT_TRUE(film) << error;
    for (int i = 0; i < 10; ++i) film->Add(Image({32, 32}));
    ASSERT_TRUE(film->Finish());
    // The name matches the film's but for the extension, which is how SetFilm finds it. The
    // temporary stream closes at the end of the statement, so the file is complete before the film
    // starts.
    std::ofstream(_folder / "films/INTRO_TUTORIAL.json")
        << R"({"Subtitles": [{"Text": "Land ahead!", "StartTime": 0.5, "EndTime": 3}]})";
    _root->Create<VideoController>();
    int ended = 0;
    Hear<EndVideoSignal>([&](const EndVideoSignal&) { ++ended; });
    Fire(OpenScreenSignal{"Title"});
    // forcePlay is false here, so the film runs without the temporary button, and after one second
    // the subtitle of 0.5 to 3 is showing.
    Fire(StartVideoSignal{VideoType::INTRO_TUTORIAL});
    Run(1);
    EXPECT_EQ(History().back(), "Video");
    EXPECT_FALSE(_driver->Visible("temporaryButton"));
    EXPECT_EQ(_driver->Read("subtitle"), "Land ahead!");
    VideoPlayer& video = _root->GetInChildren<VideoControllerVideo>()->Video();
    _driver->Press("screen");
    const float paused = video.Time();
    EXPECT_GT(paused, 0.5f);
    Run(2);
    // Two seconds pass for the game but not for the paused film.
    EXPECT_EQ(video.Time(), paused);
    _driver->Press("screen");
    Run(6);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(History().back(), "Title");
    EXPECT_FALSE(_root->GetInChildren<VideoControllerVideo>());

    Fire(StartVideoSignal{VideoType::INTRO_TUTORIAL});
    Run(1);
    _driver->Back();
    EXPECT_EQ(ended, 2);
}

}  // namespace
}  // namespace Orvex
