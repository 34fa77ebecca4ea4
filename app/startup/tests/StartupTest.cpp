#include <gtest/gtest.h>

#include "app/screens/ScreenSignals.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/startup/DownloadScreenAnimator.h"
#include "app/startup/LoadingGraphic.h"
#include "app/startup/ServerErrorUi.h"
#include "app/startup/Tolka2DController.h"
#include "engine/audio/Audio.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/ui/Canvas.h"
#include "platform/plugin/MimeoPlugin.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

using StandIns::PlayedGame;

TEST(StartupTest, TheGameOpensAndThePlayerGetsIn) {
    PlayedGame game;
    game.Step();
    EXPECT_TRUE(game.ui.Visible("slides"));
    game.LogIn();
    game.WaitFor("journalButton", 10);
    game.ui.Press("journalButton");
    game.WaitFor("lettersToggle");
    game.ui.Press("lettersToggle");
    game.WaitFor("inbox/openButton");
    game.ui.Press("inbox/openButton");
    // Visible is asked first, so the title is not read while none is shown.
    game.WaitUntil([&] { return game.ui.Visible("title") && game.ui.Read("title") == "Welcome to Orvex!"; });
    game.ui.Press("closeButton");
    // Gives the letter time to close, so that Back then leaves the screen beneath it.
    game.Run(1);
    game.ui.Back();
    game.Run(1);
    EXPECT_TRUE(game.ui.CanPress("journalButton"));

    game.game.device.Get<IScenes>().Restart();  // as after a logout
    game.Step();
    EXPECT_TRUE(game.ui.Visible("slides"));
    game.WaitFor("Login", 10);
    const auto& sounds = game.game.device.Get<Audio>().LastPosted();
    // The restart must not leave the music started twice, so exactly one such event may stand
    // among the last sounds.
    EXPECT_EQ(std::count_if(sounds.begin(), sounds.end(),
                            [](const auto& sound) { return sound.event == "play_music"; }),
              1);
}

TEST(StartupTest, TheGameKnowsWhereThePlayerWalks) {
    // The route gives seconds, latitude and longitude: 0.001 degrees north in 100 seconds, which
    // makes 52.0005 after 50.
    PlayedGame game({}, {{0, 52, 13}, {100, 52.001, 13}});
    const auto& phone = game.game.device.Get<Corvane::Platform::Mimeo::MimeoPlugin>().DeviceManager;
    game.Run(50);
    // The tolerance of 0.00002 degrees is two seconds of this walk.
    EXPECT_NEAR(phone.CurrentLocation().LatitudeDeg, 52.0005, 0.00002);
    game.Run(60);  // there
    game.outside.plugin.Walk(10, 0);
    game.Run(10);
    EXPECT_NEAR(phone.CurrentLocation().LatitudeDeg, 52.001, 0.00002);
    // Ten seconds at 10 metres a second are 100 metres east. At 52 degrees north a degree of
    // longitude is about 68.5 kilometres, which gives 0.00146.
    EXPECT_NEAR(phone.CurrentLocation().LongitudeDeg, 13.00146, 0.00003);
}

TEST(StartupTest, TheBackKeyAsksOnTheMap) {
    PlayedGame game;
    game.WaitFor("month");
    game.ui.Back();
    game.Step();
    // Before the map is reached, Back must not ask whether to leave.
    EXPECT_FALSE(game.ui.Visible("exitButton"));
    auto& screens = game.game.device.SignalsFor<OpenScreenSignal>();
    screens.Fire(OpenScreenSignal{"WorldView"});
    screens.Fire(OpenScreenSignal{"SlideOut"});
    game.Run(1);
    game.ui.Back();  // only leaves that screen
    game.Step();
    EXPECT_FALSE(game.ui.Visible("exitButton"));
    // Back opens the question, closes it again and opens it once more.
    for (const bool asks : {true, false, true}) {
        game.ui.Back();
        game.Step();
        EXPECT_EQ(game.ui.Visible("exitButton"), asks);
    }
    game.ui.Press("cancelButton");
    game.Step();
    EXPECT_FALSE(game.ui.Visible("exitButton"));
    game.ui.Back();
    game.Step();
    game.ui.Press("exitButton");
    EXPECT_TRUE(game.game.device.Get<Device>().wasLeft);
    // The player returns to the game after leaving it, and the question must not still be there.
    game.game.loop.SetFocus(true);
    game.Step();
    EXPECT_FALSE(game.ui.Visible("exitButton"));
}

TEST(StartupTest, FailedCallsAreToldOneAtATime) {
    PlayedGame game;
    game.LogIn();
    game.Run(1);  // the dialog waits for the settings

    std::string order;
    const auto fail = [&](std::string message) {
        ServerErrorSignal signal;
        signal.MessageOverride = std::move(message);
        signal.DoneCallback = [&] {
            order += "done";
            // A callback that throws must neither keep the dialog open nor stop the game.
            throw std::runtime_error("the sender's own action fails");
        };
        game.game.device.SignalsFor<ServerErrorSignal>().Fire(signal);
        game.Step();
        game.Step();
    };
    fail("first");
    // Comes while the first is still shown and is dropped: after one press no dialog is left, and
    // only one callback has run.
    fail("second");
    EXPECT_EQ(game.ui.Read("txtErrorMessage"), "first");
    EXPECT_EQ(game.ui.Read("txtErrorCode"), "");  // no call has failed
    game.ui.Press("okButton");
    game.Step();
    EXPECT_FALSE(game.ui.Visible("okButton"));
    EXPECT_EQ(order, "done");
    game.game.device.SignalsFor<GenericConfirmationSignal>().Fire(
        GenericConfirmationSignal{.DescriptionText = "Go on?"});
    game.Run(0.5);
    // Now the error lies over an open confirmation, whose button must not take presses. Back
    // closes the error alone and frees that button again.
    fail("");
    EXPECT_EQ(game.ui.Read("txtErrorMessage"), "The server could not do that. Please try again.");
    EXPECT_FALSE(game.ui.CanPress("primaryButton"));
    game.ui.Back();
    game.Step();
    EXPECT_FALSE(game.ui.Visible("okButton"));
    EXPECT_TRUE(game.ui.CanPress("primaryButton"));
}

TEST(StartupTest, MissingContentIsToldAndTriedAgain) {
    // Declared first, so it outlives the game that reads from it.
    const TestFolder folder;
    // A copy, so that hiding a file leaves the real content as it is. The source path is relative
    // to the working directory.
    std::filesystem::copy("content", folder / "content", std::filesystem::copy_options::recursive);
    std::filesystem::rename(folder / "content/audio.json", folder / "hidden");
    // The failure is expected, so its log lines are swallowed until the old sink goes back in
    // below.
    auto sink = Log::SetSink([](Log::Level, std::string_view) {});
    StandIns::StandIns outside({.world = folder / "world.textproto", .clock = [] { return 1.8e9; }});
    Game game(outside.ForGame(), folder / "device", folder / "content");
    UiDriver ui(game.device);
    game.Start();
    const auto run = [&](double seconds) {
        // Steps by a thirtieth of a second until the game's own clock has moved on far enough, so
        // run(4) takes about 120 steps.
        for (double end = game.loop.clock.realTime + seconds; game.loop.clock.realTime < end;)
            game.Step(1.0 / 30);
    };
    run(4);
    EXPECT_EQ(ui.Read("txtProgress"), "Assets failed to download!");
    std::filesystem::rename(folder / "hidden", folder / "content/audio.json");
    ui.Press("startDownloadButton");
    run(2);
    Log::SetSink(sink);
    EXPECT_TRUE(ui.Visible("month"));
}

TEST(StartupTest, LoadingEndsWithAnswerOrError) {
    PlayedGame game;
    game.WaitFor("month");
    // A root of its own beside the game's. Its canvas still lies over the game, so month tells
    // whether presses get through.
    Own<Node> root = Node::MakeRoot(game.game.device, "test");
    auto& loading = root->Create<Canvas>().Host().Create<LoadingGraphic>();
    int confirmed = 0;
    loading.OnErrorConfirmed.Add([&] {
        // Only the first confirmation shows the loading again, so month stays blocked after it and
        // is free after the second.
        if (++confirmed == 1) loading.Show();  // tries again
    });
    EXPECT_FALSE(game.ui.Visible("loadingGraphic"));
    loading.Show();
    game.Run(1);
    EXPECT_FALSE(game.ui.CanPress("month"));
    loading.ShowError("No luck");
    game.Run(1);
    EXPECT_EQ(game.ui.Read("confirmationText"), "No luck");
    game.ui.Press("confirmationBtn");
    // Checked without a step in between: the press itself calls the listener.
    EXPECT_EQ(confirmed, 1);
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("confirmationText"));
    EXPECT_FALSE(game.ui.CanPress("month"));
    loading.ShowError("Again");
    game.Run(1);
    game.ui.Press("confirmationBtn");
    game.Run(1);
    EXPECT_TRUE(game.ui.CanPress("month"));
}

TEST(StartupTest, WaitingHasItsPictures) {
    PlayedGame game;
    std::string mistakes;
    // Collects lines of every level, so a single one logged from here on fails the test at the
    // end.
    auto sink = Log::SetSink([&](Log::Level, std::string_view line) { mistakes += line; });
    Own<Node> root = Node::MakeRoot(game.game.device, "test");
    Node& top = root->Create<Canvas>().Host();
    auto& screen = GenericLoadingScreen::Create(top, true);
    EXPECT_TRUE(game.ui.Visible("hearthlightLoader"));
    EXPECT_FALSE(game.ui.Visible("orvexLoader"));
    screen.Host().Destroy();

    top.Create<DownloadScreenAnimator>();
    game.Run(0.5);  // over the first blow
    for (const Node* group : game.ui.Find("sparkGroups")->Children()) EXPECT_EQ(group->Children().size(), 1u);
    EXPECT_GT(game.ui.Get<CanvasGroup>("sparkGroups").Alpha(), 0);
    // The sink writes to a local string by reference, so it must go before that string does. The
    // game is declared earlier, is destroyed later and could still log.
    Log::SetSink(sink);
    EXPECT_EQ(mistakes, "");
}

}  // namespace
}  // namespace Orvex
