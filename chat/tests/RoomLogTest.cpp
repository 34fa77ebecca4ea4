/*
 * Feeds numbered lines straight into a RoomLog and checks its ends, the range it asks for and the
 * rows it shows. The first tests take joins, gaps, pages, days and hidden lines one at a time. The
 * last one plays a client on a bad network, which answers what Add and Older ask for until the log
 * is whole.
 */
#include "chat/RoomLog.h"

#include <gmock/gmock.h>

#include <numeric>
#include <random>

namespace Orvex {
namespace {

// Both ends are included. The lines share one day, so Rows puts no day between them.
std::vector<ChatLine> Lines(int64_t from, int64_t to) {
    std::vector<ChatLine> lines;
    for (int64_t id = from; id <= to; ++id)
        lines.push_back({.id = id, .time = DateTime::FromDate(2026, 12, 24)});
    return lines;
}
// A day stands as 0, which no line has here, as their numbers start at 1.
std::vector<int64_t> Shown(const RoomLog& log) {
    std::vector<int64_t> ids;
    for (const RoomLog::Row& row : log.Rows()) ids.push_back(row.line ? row.line->id : 0);
    return ids;
}

TEST(RoomLogTest, TakesWhatContinuesItAndAsksForTheRest) {
    struct Case {
        const char* what;
        int64_t from, to, missing;
        int count;
        int64_t oldest, newest;
    };
    // Each case meets a log of 21 to 25. With 29 and 30 after it, the range starts at 26 and
    // counts 5, so it asks for those two again.
    constexpr Case kCases[] = {
        {"the next", 26, 26, 0, 0, 21, 26},      {"some known, some new", 24, 28, 0, 0, 21, 28},
        {"all known", 22, 24, 0, 0, 21, 25},     {"after a gap", 29, 30, 26, 5, 21, 25},
        {"the page before", 1, 20, 0, 0, 1, 25}, {"the past after a gap", 1, 18, 0, 0, 21, 25},
        {"on both sides", 19, 27, 0, 0, 19, 27}, {"after a long absence", 981, 1000, 0, 0, 981, 1000}};
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.what);
        RoomLog log;
        EXPECT_FALSE(log.Add(Lines(21, 25)));
        const RoomLog::Range missing = log.Add(Lines(one.from, one.to));
        EXPECT_EQ(missing.first, one.missing);
        EXPECT_EQ(missing.count, one.count);
        EXPECT_EQ(log.Oldest(), one.oldest);
        EXPECT_EQ(log.Newest(), one.newest);
    }
}

TEST(RoomLogTest, PagesEndAtTheFirstLine) {
    RoomLog log;
    EXPECT_FALSE(log.Older());
    log.Add(Lines(29, 30));
    EXPECT_EQ(log.Older().first, 9);
    EXPECT_EQ(log.Older().count, 20);
    log.Add(Lines(9, 28));
    EXPECT_EQ(log.Older().first, 1);
    EXPECT_EQ(log.Older().count, 8);
    log.Add(Lines(1, 8));
    EXPECT_FALSE(log.Older());
}

TEST(RoomLogTest, DaysStandBetweenWhatCanBeSeen) {
    RoomLog log;
    auto lines = Lines(1, 5);
    // Halving puts 1 on the first day, 2 and 3 on the second, 4 and 5 on the third. As 2 is
    // hidden, the second day shows up in front of 3.
    for (ChatLine& line : lines) line.time = DateTime::FromDate(2026, 12, 1 + int(line.id / 2));
    lines[1].isHidden = true;
    lines[4].sender.id = "troll";
    log.Add(lines);
    EXPECT_THAT(Shown(log), testing::ElementsAre(1, 0, 3, 0, 4, 5));
    EXPECT_EQ(log.HiddenAfter(2), 0);
    log.Hide("troll");
    EXPECT_THAT(Shown(log), testing::ElementsAre(1, 0, 3, 0, 4));
    EXPECT_EQ(log.HiddenAfter(2), 1);
    EXPECT_EQ(log.HiddenAfter(1), 2);
}

// Pushes, polls and pages come late, twice, in any order or not at all.
TEST(RoomLogTest, ALongConversationIsCompleteAndInOrder) {
    constexpr int kLines = 10'000;
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 chance(7);
    const auto draw = [&](int count) { return int(chance() % unsigned(count)); };
    RoomLog log;
    std::vector<std::vector<ChatLine>> late;
    for (int said = 1; said <= kLines; ++said) {
        if (draw(3)) late.push_back(Lines(said, said));
        if (!draw(10)) late.push_back(Lines(std::max(1, said - 19), said));
        while (!late.empty() && draw(2)) {
            const size_t which = size_t(draw(int(late.size())));
            if (const auto missing = log.Add(late[which]); missing && draw(4))
                late.push_back(Lines(missing.first, missing.first + missing.count - 1));
            // One in five stays to be delivered again. The index still fits, as the answer above
            // was added at the end.
            if (draw(5)) late.erase(late.begin() + ptrdiff_t(which));
        }
        // What has waited longest is dropped and has to be asked for again.
        if (late.size() > 30) late.erase(late.begin());
    }
    if (const auto missing = log.Add(Lines(kLines - 19, kLines)))
        log.Add(Lines(missing.first, missing.first + missing.count - 1));
    while (const auto older = log.Older()) log.Add(Lines(older.first, older.first + older.count - 1));
    std::vector<int64_t> all(kLines);
    std::iota(all.begin(), all.end(), 1);
    EXPECT_EQ(Shown(log), all);
}

}  // namespace
}  // namespace Orvex
