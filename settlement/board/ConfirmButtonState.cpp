/*
 * Chooses the one thing a building card's button offers, by a chain of checks in which the first
 * match wins, so their order is part of the rule.
 */
#include "settlement/board/ConfirmButtonState.h"

namespace Orvex {

using enum ConfirmButtonState;

ConfirmButtonState ConfirmStateOf(const BuildingCardStatus& card) {
    const bool canResearch = !card.isHometown && card.isResearchable && !card.isHeld;
    const bool isUnknown = !card.isHometown && !card.isResearchable && !card.isResearched && !card.isHeld;
    // Comes before the fabled check, so an unknown fabled card at its highest level is
    // NotEncountered.
    if (card.isAtMaxLevel) return isUnknown ? NotEncountered : MaxLevel;
    if (isUnknown) return card.isFabled ? FabledBuilding : NotEncountered;
    if (canResearch) return Unlock;
    if (card.isResearched && !card.isHeld) return Craft;
    if (card.isTierTooLow) return TownCenter;
    if (card.isBuiltHere && !card.isHeld) return CardMissing;
    if (card.isBuiltHere || card.isTownHall) return Upgrade;
    return card.hasOpenPlots ? Build : BuildNoPlotsAvailable;
}

}  // namespace Orvex
