/*
 * Checks that NativeLog passes messages of the platform's side to the log service and sends level
 * limits the other way, under upper-case names.
 */
#include "platform/plugin/NativeLog.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"

namespace Corvane::Platform::NativeUtil {
namespace {

using Debugging::LogLevel;
using Texts = std::vector<std::string>;

struct Phone : IPlatformLogHandler {
    // Keeps the receiver, through which the test then speaks as the platform.
    void Start(Receiver receiver) override { log = std::move(receiver); }
    void SetDefaultMaxLogLevel(std::string_view level) override { limits.emplace_back(level); }
    void SetChannelMaxLogLevel(std::string_view channel, std::string_view level) override {
        limits.push_back(Engine::Format("{0} {1}", channel, level));
    }
    Receiver log;
    Texts limits;
};

struct Lines : Debugging::ILogStream {
    void LogMessage(std::string_view channel, LogLevel level, std::string_view message) override {
        texts.push_back(Engine::Format("{0}/{1}/{2}", channel, level, message));
    }
    Texts texts;
};

TEST(NativeLogTest, JoinsTheLogsOfBothSides) {
    const auto lines = std::make_shared<Lines>();
    Debugging::LogService::RegisterLogStream(lines);
    // Only lines written from here on are compared.
    lines->texts.clear();
    Phone phone;
    Engine::FrameLoop loop;
    Engine::Container scope(loop);
    scope.Instance<Phone, IPlatformLogHandler>(phone);
    scope.Single<NativeLog>();
    // Registering the type doesn't build it; the handler is started when Get first asks for the
    // NativeLog.
    EXPECT_FALSE(phone.log);
    auto& log = scope.Get<NativeLog>();
    // The braces must come out unchanged: a message from the platform isn't a format to be filled
    // in.
    phone.log("camera", "WARNING", "no {0} light");
    // Level names are matched by case, so this message is dropped and an error without a channel
    // takes its place.
    phone.log("camera", "warning", "dropped");
    EXPECT_EQ(lines->texts,
              (Texts{"camera/Warning/[native] no {0} light",
                     "/Error/Received invalid value for log level: 'warning'.  Ignoring message"}));
    log.SetDefaultMaxLogLevel(LogLevel::Off);
    log.SetChannelMaxLogLevel("camera", LogLevel::Trace);
    EXPECT_EQ(phone.limits, (Texts{"OFF", "camera TRACE"}));
}

}  // namespace
}  // namespace Corvane::Platform::NativeUtil
