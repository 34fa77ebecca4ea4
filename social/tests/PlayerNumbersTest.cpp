/*
 * Checks which numbers a player's page shows, in which order and in what form. The test fills
 * achievement statuses in a player message, and NumbersOf turns them into texts and values.
 */
#include "social/PlayerNumbers.h"

#include <gmock/gmock.h>

#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "rpc/gamemaster/KnownIds.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::Pair;

// Makes pairs of strings, which the matchers can compare and print.
std::vector<std::pair<std::string, std::string>> Told(const Core::ClientPlayerProto& player,
                                                      std::optional<int> trades) {
    std::vector<std::pair<std::string, std::string>> told;
    for (const PlayerNumber& number : NumbersOf(player, trades)) told.emplace_back(number.text, number.value);
    return told;
}

TEST(PlayerNumbersTest, TellWhatIsKnown) {
    constexpr auto& kIds = Known::Achievements;
    Core::ClientPlayerProto player;
    // Neither achievements nor trades are known, so there is nothing to tell, not even zeros.
    EXPECT_TRUE(Told(player, {}).empty());
    // Puts the count where it is read from: level 0, in the walk objective, even for things that
    // aren't walked.
    const auto count = [&](const char* id, int times) {
        auto& status = *player.add_achievement_statuses();
        status.mutable_achievement()->set_id(id);
        (*status.mutable_achievement()->mutable_achievement_level())[0]
            .mutable_walk_objective()
            ->set_paces_current(times);
    };
    count(kIds.OreCollected, 700);
    count(kIds.WoolCollected, 599);
    count(kIds.SettlementsDiscovered, 4);
    count(kIds.DistanceWalked, 504);
    count(kIds.ResourceCentersDiscovered, 9);
    // 700 and 599 hundredths of a card make 12 whole ones, rounded down. Of 9 places 4 are
    // settlements, which leaves 5 centers. 504 metres are 0.5 km.
    EXPECT_THAT(Told(player, 2),
                ElementsAre(Pair("Distance walked", "0.5 km"), Pair("Resources collected", "12"),
                            Pair("Trades with you", "2"), Pair("Settlements discovered", "4"),
                            Pair("Resource centers discovered", "5")))
        << "whole cards, and places but for settlements";
}

}  // namespace
}  // namespace Orvex
