#pragma once

namespace Orvex {

// A faction's, the player's hometown and the player's first one.
enum class SettlementType { Community, Golden, Solo };

// What differs between them; `_model->Kind()` is that of the open one.
struct TownKind {
    const char* title;  // for those without a name of their own; {0} is the player's
    // What unlocks its buttons: empty for nothing, null where there is no such button.
    const char *build, *grow, *trade, *dice;
    int exchangeRate;  // what the bank usually takes for one
    // All factions build here, each in its sector: there are roads, a ranking, a mayor and a robber, and what
    // the town centre has reached decides over land and buildings.
    bool isShared = false;
    bool paysInGold = false;  // for land and levels, one at a time
    bool hasPoints = true;    // victory points
    bool isSmall = false;     // three common buildings in the player's own sector, and nothing else
};

inline constexpr TownKind kFactionTown{.title = "",
                                       .build = "SETTLEMENT_BUILD",
                                       .grow = "SETTLEMENT_GROW",
                                       .trade = "SETTLEMENT_TRADE_BUTTON",
                                       .dice = "SETTLEMENT_HARVEST",
                                       .exchangeRate = 6,
                                       .isShared = true};
inline constexpr TownKind kHometown{.title = "Your hometown",
                                    .build = "GOLDEN_SETTLEMENT_BUILD",
                                    .grow = "GOLDEN_SETTLEMENT_GROW",
                                    .trade = nullptr,
                                    .dice = "GOLDEN_SETTLEMENT_HARVEST",
                                    .exchangeRate = 6,
                                    .paysInGold = true,
                                    .hasPoints = false};
inline constexpr TownKind kSoloTown{.title = "{0}'s Personal",
                                    .build = "",
                                    .grow = nullptr,
                                    .trade = nullptr,
                                    .dice = "PERSONAL_SETTLEMENT_HARVEST_DICE",
                                    .exchangeRate = 7,
                                    .isSmall = true};
// By SettlementType.
inline constexpr const TownKind* kTownKinds[] = {&kFactionTown, &kHometown, &kSoloTown};

}  // namespace Orvex
