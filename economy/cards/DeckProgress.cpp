/*
 * Works out, for one rarity, how many building cards are researched, whether the rarity is shown
 * at all, and how many lower ones must come first. It depends on its arguments alone. Each early
 * return leaves toResearch at 0, which means that there is nothing to tell.
 */
#include "economy/cards/DeckProgress.h"

#include "protocol/player/Card.pb.h"

namespace Orvex {

using Cards = CraftingUtility::Cards;

// Without those that are no longer in the game, or only for hometowns or Fabled Harvests.
static int CountCurrent(const Cards& cards, int rarity) {
    return int(std::ranges::count_if(cards, [&](const Card::CardProto* card) {
        return card->rarity() == rarity && !card->inactive() && card->type() != Card::PERSONAL_SETTLEMENT &&
               card->type() != Card::FABLED_CARD;
    }));
}

DeckProgress ProgressOf(int rarity, const Cards& researched, const Cards& unresearched, const Cards& offered,
                        bool hasCards) {
    DeckProgress progress;
    // Those that the player only owns stand in both lists.
    progress.researched = int(std::ranges::count_if(researched, [&](const auto* card) {
        // Compares pointers, so both lists must point to the same card objects.
        return card->rarity() == rarity && !std::ranges::count(unresearched, card);
    }));
    progress.total = progress.researched + CountCurrent(unresearched, rarity);
    progress.isHidden = !progress.total;
    if (progress.isHidden || hasCards || rarity == Rarity::COMMON) return progress;

    const int lower = rarity - 1;
    // Uncommon ones are always near. A higher rarity needs a card of the one just below, either in
    // the researched list or on offer.
    const bool isNear =
        rarity == Rarity::UNCOMMON || CountCurrent(researched, lower) ||
        std::ranges::any_of(offered, [&](const auto* card) { return card->rarity() == lower; });
    progress.isHidden = !isNear;
    if (!isNear) return progress;
    constexpr int kOfferedAtOnce = 2;
    // With 5 lower cards unresearched, 3 are still to go; with 2 or fewer the number is held at 0.
    int missing = -kOfferedAtOnce;
    for (int below = 0; below < rarity; ++below) missing += CountCurrent(unresearched, below);
    progress.toResearch = std::max(missing, 0);
    // With 1 common and 4 uncommon left before the rare ones, 3 are missing and the uncommon ones
    // alone suffice, so this is true; with 4 and 1 it is false.
    progress.areAllOfLower = CountCurrent(unresearched, lower) >= missing;
    return progress;
}

}  // namespace Orvex
