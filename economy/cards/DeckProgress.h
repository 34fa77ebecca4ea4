#pragma once

#include "services/inventory/CraftingUtility.h"

namespace Orvex {

// How far the player has come with the buildings of one rarity.
struct DeckProgress {
    int researched = 0, total = 0;
    bool isHidden = false;
    // So many cards of lower rarities are still to be researched before these come up; 0 when that needs no
    // telling. All of the next lower one, or of any.
    int toResearch = 0;
    bool areAllOfLower = false;
};
DeckProgress ProgressOf(int rarity, const CraftingUtility::Cards& researched,
                        const CraftingUtility::Cards& unresearched, const CraftingUtility::Cards& offered,
                        bool hasCards);

}  // namespace Orvex
