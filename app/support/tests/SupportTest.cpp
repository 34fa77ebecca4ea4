#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "app/support/HelpDeskManager.h"
#include "app/support/LogShareController.h"
#include "engine/device/Device.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

using testing::_;
using testing::ElementsAre;
using testing::Pair;

TEST(HelpDeskTest, LearnsWhoAsksAndFromWhere) {
    StandIns::PlayedGame game;
    game.WaitFor("Login");
    auto& manager = *game.game.loop.FindAll<HelpDeskManager>().at(0);
    const auto& desk = game.outside.helpDesk;
    manager.SetInAppEntryPoint({HelpDeskManager::EntryPoint::LOGGED_OUT_BAN});
    manager.LoadURL(HelpDeskManager::URL::BANNED_FAQ, true);
    EXPECT_EQ(desk.calls.back(), "article 2035");
    // ElementsAre wants exactly these fields in this order, so it also proves that level, minor
    // flag and id are held back before the login.
    EXPECT_THAT(desk.fields, ElementsAre(Pair("user_nickname", _), Pair("user_email_address", _),
                                         Pair("client_entrypoint", ElementsAre("dd", "Logged-out_Ban")),
                                         Pair("client_error_message", _), Pair("client_error_callstack", _)));
    // Lets the page appear before its button is pressed.
    game.Run(0.1);
    game.ui.Press("HelpDeskPage/closeButton");

    game.LogIn();
    manager.SetLevel(12);
    manager.LoadURL(HelpDeskManager::URL::SUPPORT_PAGE, true);
    // Signed in, the level goes out as well, as text behind its kind.
    EXPECT_THAT(desk.fields, testing::Contains(Pair("user_level", ElementsAre("n", "12"))));
    EXPECT_THAT(desk.fields,
                testing::Contains(Pair("user_email_address", ElementsAre("sl", "ann@example.com"))));
    EXPECT_TRUE(game.ui.Visible("articles"));
}

TEST(LogShareTest, ErrorsAreTheLastToGo) {
    FrameLoop loop;
    Container scope(loop);
    scope.Single<Device>();
    const auto log = scope.Make<LogShareController>();
    // Silences the output only: the controller hears the log through its own listener, not through
    // the sink.
    const auto sink = Log::SetSink(nullptr);
    Log::Error("first error");
    Log::Warning("first warning");
    Log::Info("first line");
    // With three lines there already, errors 0 to 47 fill the list to 51. Error 48 then pushes out
    // the info line and error 49 the warning, so the first error is still in front.
    for (int i = 0; i < 50; ++i) Log::Error("error " + std::to_string(i));
    log->SaveLogToClipboard();
    auto lines = nlohmann::json::parse(scope.Get<Device>().Clipboard())["logInfoList"];
    ASSERT_EQ(lines.size(), 51u);
    EXPECT_EQ(lines[0]["condition"], "first error");
    EXPECT_EQ(lines[1]["condition"], "error 0");
    EXPECT_EQ(lines[0]["type"], 0);

    // No info line or warning is left to drop here.
    Log::Warning("last warning");  // takes the place of the oldest error
    log->SaveLogToClipboard();
    lines = nlohmann::json::parse(scope.Get<Device>().Clipboard())["logInfoList"];
    EXPECT_EQ(lines[0]["condition"], "error 0");
    EXPECT_EQ(lines[50]["type"], 2);
    Log::SetSink(sink);
}

}  // namespace
}  // namespace Orvex
