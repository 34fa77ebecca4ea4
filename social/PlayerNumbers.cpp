/*
 * Turns a player's record into rows of icon, caption and value. NumbersOf reads the counters
 * through CountOf, combines a few of them and appends the rows in the order they are to appear;
 * the number of trades comes from the caller. An unknown number stays an empty optional and gets
 * no row, whereas a known zero does. PlayerNumberCell then puts one row into its widgets.
 */
#include "social/PlayerNumbers.h"

#include "economy/Goods.h"
#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/Currency.h"
#include "services/quests/ObjectiveProgress.h"

namespace Orvex {

// Achievements count it.
static std::optional<int> CountOf(const Core::ClientPlayerProto& player, const char* achievement) {
    for (const auto& status : player.achievement_statuses()) {
        const auto& levels = status.achievement().achievement_level();
        // The counter is read from level 0. An achievement without that level counts as unknown,
        // the same as one that is absent.
        const auto first = levels.find(0);
        if (status.achievement().id() == achievement && first != levels.end())
            return ProgressOf(first->second).Current;
    }
    return {};
}

std::vector<PlayerNumber> NumbersOf(const Core::ClientPlayerProto& player, std::optional<int> trades) {
    constexpr auto& kIds = Known::Achievements;
    std::vector<PlayerNumber> numbers;
    const auto add = [&](const char* icon, const char* text, std::optional<int> value) {
        if (value) numbers.push_back({icon, text, NumberText(*value)});
    };
    // Stays empty until one of the five counts is known, so that a player without them gets no row
    // instead of a zero.
    std::optional<int> collected;
    for (const char* id : {kIds.GrainCollected, kIds.LumberCollected, kIds.WoolCollected, kIds.BrickCollected,
                           kIds.OreCollected})
        if (const auto count = CountOf(player, id)) collected = collected.value_or(0) + *count;
    // Whole-number division after adding up, so that leftover pieces of different resources can
    // still make a card together.
    if (collected) *collected /= kPiecesPerCard;
    const auto settlements = CountOf(player, kIds.SettlementsDiscovered);
    auto centers = CountOf(player, kIds.ResourceCentersDiscovered);
    // With 12 centers and 5 settlements this leaves 7. Unknown settlements take nothing off.
    if (centers) *centers -= settlements.value_or(0);  // which count as places as well

    add("vp", "Points earned", CountOf(player, kIds.PointsEarned));
    // The dot in 1000. keeps the fraction: 12345 metres give 12.345, where whole-number division
    // would give 12.
    if (const auto metres = CountOf(player, kIds.DistanceWalked))
        numbers.push_back({"steps", "Distance walked", Format("{0:N1} km", *metres / 1000.)});
    add("crate", "Resources collected", collected);
    add("crown", "Mayorships earned", CountOf(player, kIds.MayorshipsEarned));
    add("trade", "Trades with you", trades);
    add("calendar", "Seasons played", CountOf(player, kIds.SeasonsPlayed));
    add("quest", "Quests completed", CountOf(player, kIds.QuestsCompleted));
    add("townHall", "Settlements discovered", settlements);
    add("harvest", "Resource centers discovered", centers);
    return numbers;
}

void PlayerNumberCell::Show(const PlayerNumber& number) {
    _icon->SetIcon(number.icon);
    _value->SetText(number.value);
    _text->SetTextKey(number.text);
}

}  // namespace Orvex
