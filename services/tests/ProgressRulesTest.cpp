/*
 * Checks how three faction scores become a leader and an order of places. Each case fills a
 * ScoreResponse, builds Standings from it and compares both. Equal scores at the top leave no
 * leader, but the places still need an order, and ties fall back to red, blue, yellow.
 */
#include <gtest/gtest.h>

#include "engine/device/StoredSettings.h"
#include "engine/device/tests/TestFolder.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "services/player/Standings.h"

namespace Orvex {
namespace {

TEST(StandingsTest, NobodyLeadsUnlessAheadOfBothOthers) {
    using namespace Faction;
    const struct {
        int red, blue, yellow;
        FactionColor leader;
        std::array<FactionColor, 3> places;
    } cases[] = {{500, 500, 900, YELLOW, {YELLOW, RED, BLUE}},
                 {5, 5, 3, UNSET_FACTION, {RED, BLUE, YELLOW}},
                 {1, 7, 7, UNSET_FACTION, {BLUE, YELLOW, RED}},
                 {9, 5, 3, RED, {RED, BLUE, YELLOW}},
                 {0, 0, 0, UNSET_FACTION, {RED, BLUE, YELLOW}}};
    const TestFolder folder;
    StoredSettings settings(folder / "settings.json");
    for (const auto& [red, blue, yellow, leader, places] : cases) {
        // The cases share one settings file, so each gets its own id, such as 553 for 5, 5, 3;
        // otherwise stored scores could carry over.
        ScoreResponse scores(settings, "season", std::to_string(red * 100 + blue * 10 + yellow));
        scores.AddFactionScore(RED, red);
        scores.AddFactionScore(BLUE, blue);
        scores.AddFactionScore(YELLOW, yellow);
        const Standings standings(scores);
        EXPECT_EQ(standings.Leader(), leader);
        for (size_t i = 0; i < 3; ++i) EXPECT_EQ(standings.PlaceOf(places[i]), i);
        // No faction ranks behind the three real places, 0 to 2.
        EXPECT_EQ(standings.PlaceOf(UNSET_FACTION), 3u);
    }
}

}  // namespace
}  // namespace Orvex
