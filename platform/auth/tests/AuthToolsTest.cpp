#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/text/DateTime.h"
#include "platform/auth/AgeGate.h"
#include "platform/auth/StoredSecrets.h"
#include "platform/auth/WebUtil.h"
#include "platform/plugin/tests/Bridge.h"
#include "runtime/text/Base64.h"
#include "runtime/text/Join.h"

namespace Corvane::Platform::Auth {
namespace {

using namespace std::chrono_literals;

TEST(AuthToolsTest, EncryptedTextsComeBackOnlyUnderTheirKey) {
    AuthSettings settings("content/auth.json");
    settings.encryptionKey = std::string("0123456789abcdef0123456789abcdef");
    settings.encryptionVector = std::string("fedcba9876543210");
    const TextEncryption encryption(settings);
    // Covers an empty text, part of a cipher block, exactly one block and characters of several
    // bytes.
    for (const std::string text : {"", "google", "exactly 16 bytes", "Zoë 東京"})
        EXPECT_EQ(encryption.DecryptText(encryption.EncryptText(text)), text);
    // As `openssl enc -aes-256-cbc` gives it.
    EXPECT_EQ(encryption.EncryptText("google"), "k/KCqDOEKZK44mzPErn/Vw==");

    const std::string encrypted = encryption.EncryptText("super_awesome");
    settings.encryptionKey[0] = 'x';
    EXPECT_NE(TextEncryption(settings).DecryptText(encrypted), "super_awesome");
    // The second and the last are proper Base64 but give only 3 and 6 bytes, less than a cipher
    // block of 16, so they must yield no text at all.
    for (const char* rubbish : {"no base64!", "AAAA", "====", "Z29vZ2xl"})
        EXPECT_FALSE(encryption.DecryptText(rubbish)) << rubbish;
    // Leaves 31 characters, while AES-256 takes a key of 32 bytes.
    settings.encryptionKey.pop_back();
    EXPECT_THROW(TextEncryption{settings}, std::invalid_argument);
}

TEST(AuthToolsTest, TokensAreReadInTheAlphabetForAddresses) {
    // The two bytes split into the values 62, 63 and 60. The first two are written "+" and "/" in
    // the usual alphabet and "-" and "_" here, without padding.
    EXPECT_EQ(FromBase64Url("-_8"), "\xfb\xff");
    EXPECT_EQ(FromBase64Url("YWJj"), "abc");
    // One character is left over after the group of four, and its 6 bits are too few for a byte.
    EXPECT_EQ(FromBase64Url("abcde"), std::nullopt);
    EXPECT_EQ(FromBase64Url("ab c"), std::nullopt);
    EXPECT_EQ(ToBase64Url("\xfb\xff"), "-_8");
}

TEST(AuthToolsTest, ListsKeepThePlacesOfWhatIsMissing) {
    using Orvex::Utils::Join;
    EXPECT_EQ(Join(",", std::vector<std::string>()), "");
    EXPECT_EQ(Join(", ", std::vector{1, 2, 3}), "1, 2, 3");
    EXPECT_EQ(Join(",", std::vector<std::optional<std::string>>{std::nullopt, "b", std::nullopt}), ",b,");
}

TEST(AuthToolsTest, RequestsAreGivenUpAfterAWhile) {
    using enum WebUtil::SendRequestResult;
    FrameLoop loop;
    Container scope(loop);
    scope.Single<Http>();
    auto& http = scope.Get<Http>();
    http.standIn = [](const HttpRequest& request) -> std::optional<HttpReply> {
        if (request.url == "busy") return HttpReply{.status = 500};
        return HttpReply{.error = "no route"};
    };
    for (const auto& [url, result] : {std::pair("busy", Success), {"lost", NetworkError}}) {
        auto sent = WebUtil::SendRequest(http, HttpRequest(url), 10);
        // The limit of ten frames turns a request that hangs into a failed check instead of an
        // endless loop.
        for (int frame = 0; !sent.Done() && frame < 10; ++frame) loop.Step(0.1);
        ASSERT_TRUE(sent.Done());
        EXPECT_EQ(sent.Take().Result, result);
    }
    // Answers come with a later frame, so there is none in time.
    auto late = WebUtil::SendRequest(http, HttpRequest("busy"), -1);
    // With the deadline a second in the past, the task ends at its first check, before any frame
    // is stepped.
    ASSERT_TRUE(late.Done());
    EXPECT_EQ(late.Take().Result, TimedOutError);
}

TEST(AuthToolsTest, TheAgeGateCountsBirthdaysAndKnowsTheCountry) {
    // Someone born on 29 February turns 13 on 1 March 2025, not on 28 February. A birthday in the
    // future counts as age 0.
    const struct {
        std::chrono::year_month_day born, today;
        int age;
    } cases[] = {
        {2012y / 2 / 29, 2025y / 2 / 28, 12}, {2012y / 2 / 29, 2025y / 3 / 1, 13},
        {2012y / 5 / 7, 2025y / 5 / 7, 13},   {2012y / 5 / 7, 2025y / 4 / 8, 12},
        {2030y / 1 / 1, 2025y / 5 / 7, 0},
    };
    Mimeo::Bridge bridge;
    bridge.scope.Single<AgeGate>();
    const AgeGate& gate = bridge.scope.Get<AgeGate>();
    for (const auto& [born, today, age] : cases) {
        DateTime::StopClock(DateTime{std::chrono::sys_days(today).time_since_epoch() + 12h});
        EXPECT_EQ(AgeGate::DateTimeToAge(born), age);
        EXPECT_EQ(gate.AgeGatePassed(born), age >= 13);
    }
    DateTime::StopClock(std::nullopt);
}

}  // namespace
}  // namespace Corvane::Platform::Auth
