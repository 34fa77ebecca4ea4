/*
 * Checks level filtering, delivery and concurrent use of the platform log, then the buffering of
 * LoggerUtil. The first test keeps one recorder throughout and empties it with Take, so an
 * expectation sees just the lines since the one before. Its steps depend on their order, because
 * limits and streams carry over from step to step.
 */
#include "runtime/log/Log.h"

#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "runtime/log/LoggerUtil.h"

namespace Corvane::Platform::Debugging {

using testing::ElementsAre;

namespace {

struct Recorder : ILogStream {
    void LogMessage(std::string_view channel, LogLevel level, std::string_view message) override {
        std::scoped_lock hold(Lock);
        Lines.push_back(Engine::Format("{0}/{1}/{2}", channel, level, message));
    }
    std::vector<std::string> Take() {
        std::scoped_lock hold(Lock);
        return std::exchange(Lines, {});
    }
    std::mutex Lock;
    std::vector<std::string> Lines;
};

// Throws when turned into text, so logging it without an exception shows that a refused message
// isn't formatted.
struct Unwritable {
    friend std::string ToText(const Unwritable&) { throw std::logic_error("written though refused"); }
};

// The facility is one for the process and forgets no stream, so this is one story.
TEST(PlatformLog, FiltersAndDelivers) {
    // No stream is registered yet, so even an error is refused.
    Log::Error("{0}", Unwritable());
    Assert::Fail();

    const auto stream = std::make_shared<Recorder>();
    LogService::RegisterLogStream(stream);
    EXPECT_THAT(stream->Take(), ElementsAre());

    Log::Info("{0} of {1}", 1.5, LogLevel::Trace);
    Log::Info("plain {0}");
    Log::Info("{1}", 1);
    EXPECT_THAT(stream->Take(), ElementsAre("/Info/1.5 of Trace", "/Info/plain {0}", "/Info/{1}"));

    LogService::SetMaxLogLevelForChannel("net", LogLevel::Info);
    // Unlike SetMaxLogLevel, setting the same channel level again is still announced.
    LogService::SetMaxLogLevelForChannel("net", LogLevel::Info);
    EXPECT_THAT(stream->Take(),
                ElementsAre("/Verbose/[Log] Set max log level for channel 'net' to 'Info'",
                            "/Verbose/[Log] Changed max log level for channel 'net' from 'Info' to 'Info'"));

    LogService::SetMaxLogLevel(LogLevel::Warning);
    Log::Info("{0}", Unwritable());
    // The channel's own limit, Info, wins over the stricter default.
    Log::InfoToChannel("net", "kept");
    Log::VerboseToChannel("net", "dropped");
    Log::LogToChannel("net", LogLevel::Trace, "dropped");
    Assert::That(true, "dropped");
    Assert::That(false, "value {0}", 7);
    const std::string advice =
        "\nYou might consider changing to use the debug versions of the corvane platform libraries for more "
        "context "
        "on this error";
    EXPECT_THAT(stream->Take(),
                ElementsAre("net/Info/kept", "/Error/Assert hit!  Details: value 7" + advice));

    LogService::SetMaxLogLevel(LogLevel::Off);
    Assert::Fail();
    EXPECT_THAT(stream->Take(), ElementsAre());
    LogService::SetMaxLogLevel(LogLevel::Verbose);
    EXPECT_THAT(stream->Take(),
                ElementsAre("/Verbose/[Log] Changed default max log level from 'Off' to 'Verbose'"));

    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([i] {
            for (int n = 0; n < 50; ++n) {
                Log::InfoToChannel("net", "{0}", n);
                if (n == 25) LogService::SetMaxLogLevelForChannel(Engine::Format("t{0}", i), LogLevel::Info);
            }
            LogService::RegisterLogStream(std::make_shared<Recorder>());
        });
    for (auto& thread : threads) thread.join();
    // A thread yields 50 numbered lines, one for its new channel limit and one for its stream: 52.
    // The default limit is Verbose again by now, so the last two get through.
    EXPECT_EQ(stream->Take().size(), 4 * 52u);
}

TEST(LoggerUtil, KeepsWhatNobodyHeard) {
    using CorvaneLabs::Orvex::LoggerUtil;
    std::vector<std::string> warnings, heard;
    auto old = Engine::Log::SetSink([&](Engine::Log::Level level, std::string_view text) {
        if (level == Engine::Log::Level::Warning) warnings.emplace_back(text);
    });
    // Of 0 to 149 the last hundred stay, so the replay starts at 50; the one warning comes with
    // the 100th message.
    for (int i = 0; i < 150; ++i) LoggerUtil::Log(std::to_string(i));
    EXPECT_EQ(warnings.size(), 1u);

    const auto listener = LoggerUtil::AddLogEvent([&](std::string_view text) { heard.emplace_back(text); });
    ASSERT_EQ(heard.size(), 100u);
    EXPECT_EQ(heard.front(), "50");
    LoggerUtil::Log("live");
    EXPECT_EQ(heard.back(), "live");

    LoggerUtil::RemoveLogEvent(listener);
    LoggerUtil::Log("later");
    heard.clear();
    // The replay happens inside AddLogEvent, so the handler can be removed right away.
    LoggerUtil::RemoveLogEvent(
        LoggerUtil::AddLogEvent([&](std::string_view text) { heard.emplace_back(text); }));
    EXPECT_THAT(heard, ElementsAre("later"));
    // The sink refers to locals of this test, so it must not outlive them.
    Engine::Log::SetSink(std::move(old));
}

}  // namespace

}  // namespace Corvane::Platform::Debugging
