/*
 * Checks how Epoch turns dates into whole seconds and back, how it follows a server time, and how
 * dates are saved and times are put into words. The tests stop the clock at one moment, so their
 * results do not depend on when they run.
 */
#include "runtime/Epoch.h"

#include <gtest/gtest.h>

#include "engine/device/StoredSettings.h"

namespace Orvex::Utils {

using namespace std::chrono_literals;
using Engine::DateTime;

namespace {

struct EpochTest : testing::Test {
    // The stopped clock and the server time outlive a test, so both are reset here, after a failed
    // one too.
    ~EpochTest() override {
        DateTime::StopClock({});
        Epoch::SetServerTime({});
    }
    // The half second shows that fractions are cut off and not rounded.
    const DateTime now = DateTime::FromDate(2024, 5, 6, 7h + 1500ms);
};

TEST_F(EpochTest, FollowsTheServerOnceItIsKnown) {
    DateTime::StopClock(now);
    const int64_t device = Epoch::CurrentLong();
    EXPECT_EQ(Epoch::FromEpochTime(device), DateTime::FromDate(2024, 5, 6, 7h + 1s));
    Epoch::SetServerTime(1000);
    EXPECT_EQ(Epoch::Current(), 1000);
    DateTime::StopClock(now + 2900ms);
    // The server time moves on with the device clock: 2.9 seconds later it has gained 2 whole
    // ones. Without it the device counts again, from 1.5 to 4.4 seconds past the hour, which is 3
    // whole seconds more.
    EXPECT_EQ(Epoch::Current(), 1002);
    EXPECT_EQ(Epoch::TimeUntil(1000), -2s);
    Epoch::SetServerTime({});
    EXPECT_EQ(Epoch::CurrentLong(), device + 3);
}

TEST_F(EpochTest, ReadsWallClocksAsUtc) {
    DateTime::StopClock(now);
    const auto date = DateTime::FromDate(2024, 5, 1, 12h, DateTime::Kind::Local);
    EXPECT_EQ(Epoch::FromEpochTime(Epoch::ToEpochTime(date)), date);
    EXPECT_EQ(Epoch::FromEpochTime(Epoch::Today()), DateTime::Now().Date());
}

TEST_F(EpochTest, OutlastsAbsurdTimes) {
    // Times beyond the calendar stop at its last year and do not overflow.
    EXPECT_EQ(int(Epoch::FromEpochTime(std::numeric_limits<int64_t>::max()).Calendar().year()), 9999);
    EXPECT_LT(Epoch::TimeUntil(std::numeric_limits<int64_t>::min()), 0s);
}

TEST_F(EpochTest, RemembersDates) {
    DateTime::StopClock(now);
    const auto file = std::filesystem::temp_directory_path() / ("dates" + std::to_string(getpid()));
    {
        Engine::StoredSettings settings(file);
        // A key that is not saved, or was cleared, reads as 1444 minutes ago, which is 24 hours
        // and 4 minutes.
        const auto cleared = DateTime::Now() - 1444min;
        EXPECT_EQ(GetSavedDate(settings, "key"), cleared);
        SaveDate(settings, DateTime::FromDate(2024, 1, 2, 3h), "key");
        // A second object on the same file shows that the date was written to disk.
        EXPECT_EQ(GetSavedDate(Engine::StoredSettings(file), "key"), DateTime::FromDate(2024, 1, 2, 3h));
        ClearSavedDate(settings, "key");
        EXPECT_LT(cleared - GetSavedDate(settings, "key"), 1s);
    }
    std::filesystem::remove(file);
}

TEST_F(EpochTest, TellsHowLongAgo) {
    DateTime::StopClock(now);
    const int64_t seconds = Epoch::CurrentLong();
    // A time 30 seconds ahead is treated like one that has just passed.
    for (auto [ago, phrase] : {std::pair(-30, "seconds ago"),
                               {60, "moments ago"},
                               {600, "minutes ago"},
                               {3600, "hours ago"},
                               {5400, "earlier today"},
                               {86400, "yesterday"},
                               {2 * 86400, "this week"},
                               {7 * 86400, "weeks ago"},
                               {14 * 86400, "long ago"}})
        EXPECT_EQ(Epoch::HumanizeTimespan(seconds - ago), phrase) << ago;
}

TEST_F(EpochTest, WritesDurations) {
    // Exactly 3600 seconds still count as minutes; hours begin one second later. Negative
    // durations read as zero.
    for (auto [duration, text] : {std::pair(61s, "1 minute, 1 second"),
                                  {3600s, "60 minutes"},
                                  {3601s, "1 hr"},
                                  {7320s, "2 hrs, 2 mins"},
                                  {90000s, "1 day, 1 hour"},
                                  {0s, "0 minutes"},
                                  {-5s, "0 minutes"}})
        EXPECT_EQ(Epoch::HumanizeTimespan(Engine::Ticks(duration)), text);

    struct Case {
        std::chrono::seconds Duration;
        int Accuracy;
        const char* Text;
    };
    for (const Case& test : {Case{26h, 2, "1d 2h "},
                             {5min + 9s, 2, "5m 09s "},
                             {45s, 1, "0m "},
                             {26h, 0, "1d "},
                             {5h, 0, ""},
                             {26h + 65s, 4, "1d 2h 1m 05s "}})
        EXPECT_EQ(ToShortDHMS(test.Duration, test.Accuracy, "{0} "), test.Text);
    // The last argument replaces the letters for days, hours, minutes and seconds, and seconds
    // after minutes keep two digits.
    EXPECT_EQ(ToShortDHMS(65s, 4, "{0}", {"T", "S", "M", "k"}), "1M05k");

    // Just the two largest units count and zeros are left out: 86460 seconds are 1 day, 0 hours
    // and 1 minute, so "1d" remains.
    for (auto [seconds, text] : {std::pair(3725, "1h 2m"),
                                 {59, "59s"},
                                 {3600, "1h"},
                                 {0, "0s"},
                                 {61, "1m 1s"},
                                 {86400 + 60, "1d"},
                                 {90000, "1d 1h"}})
        EXPECT_EQ(FormatTime(seconds, {}), text);
}

}  // namespace

}  // namespace Orvex::Utils
