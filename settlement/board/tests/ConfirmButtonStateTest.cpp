/*
 * Checks which state the confirm button takes for a building card. Each case sets a few flags of a
 * status, leaves the others at their defaults and compares what ConfirmStateOf makes of them.
 */
#include "settlement/board/ConfirmButtonState.h"

#include <gtest/gtest.h>

namespace Orvex {
namespace {

using enum ConfirmButtonState;

TEST(ConfirmButtonState, SaysWhatCanBeDoneWithACard) {
    // Several cases set flags that compete, and so fix which one wins: a town centre that is too
    // low comes before open plots, the highest level before an upgrade, and a card never seen
    // before a finished building.
    const struct {
        const char* what;
        BuildingCardStatus card;
        ConfirmButtonState state;
    } kCases[] = {
        {"never seen", {}, NotEncountered},
        {"never seen, fabled", {.isFabled = true}, FabledBuilding},
        {"offered for research", {.isResearchable = true}, Unlock},
        {"known, none in hand", {.isResearched = true}, Craft},
        {"for a larger town", {.isHeld = true, .isTierTooLow = true, .hasOpenPlots = true}, TownCenter},
        {"a new one", {.isHeld = true, .hasOpenPlots = true}, Build},
        {"no room", {.isHeld = true}, BuildNoPlotsAvailable},
        {"stands", {.isHeld = true, .isBuiltHere = true}, Upgrade},
        {"finished", {.isHeld = true, .isBuiltHere = true, .isAtMaxLevel = true}, MaxLevel},
        {"finished, never seen", {.isBuiltHere = true, .isAtMaxLevel = true}, NotEncountered},
        {"town hall", {.isTownHall = true, .isHeld = true}, Upgrade},
        {"stands at home, no card", {.isHometown = true, .isBuiltHere = true}, CardMissing},
    };
    for (const auto& [what, card, state] : kCases) EXPECT_EQ(ConfirmStateOf(card), state) << what;
}

}  // namespace
}  // namespace Orvex
