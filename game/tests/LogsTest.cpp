/*
 * Sends one line through each way of logging and expects them in a single sink, in order, with
 * number, channel and text; then looks for the last in the game's own log view.
 */
#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "platform/auth/LogApi.h"
#include "runtime/log/Log.h"
#include "runtime/log/LoggerUtil.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

TEST(LogsTest, AllEndInOne) {
    std::vector<std::string> lines;
    const auto sink = Log::SetSink([&](Log::Level level, std::string_view line) {
        lines.push_back(std::to_string(int(level)) + " " + std::string(line));
    });
    // The second game in the same process shows that starting again doesn't double any line.
    for (int round = 0; round < 2; ++round) {
        StandIns::PlayedGame played;
        lines.clear();
        Corvane::Platform::Debugging::Log::WarnToChannel("net", "slow by {0}", 2);
        Corvane::Platform::Debugging::Log::Error("lost");
        Corvane::Platform::Auth::LogApi::Info("welcome");
        CorvaneLabs::Orvex::LoggerUtil::Log("ready");
        EXPECT_THAT(lines,
                    testing::ElementsAre("1 net: slow by 2", "0 lost", "2 sign-in: welcome", "2 ready"));

        played.game.ShowLog();
        played.Step();
        EXPECT_THAT(played.ui.Read("debugText"), testing::HasSubstr("ready\n"));
        played.LogIn();  // nothing is in its way
    }
    // The sink refers to the local lines, so it must go before they do.
    Log::SetSink(sink);
}

}  // namespace
}  // namespace Orvex
