/*
 * Takes the three scores once and ranks them, so later changes of the ScoreResponse don't show.
 */
#include "services/player/Standings.h"

#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

Standings::Standings(const ScoreResponse& scores)
    : places{Place{Faction::RED, scores.Score(Faction::RED)},
             Place{Faction::BLUE, scores.Score(Faction::BLUE)},
             Place{Faction::YELLOW, scores.Score(Faction::YELLOW)}} {
    // Has to be stable: red 10, blue 30 and yellow 30 give blue, yellow, red.
    std::ranges::stable_sort(places, std::greater(), &Place::score);
}

size_t Standings::PlaceOf(Faction::FactionColor faction) const {
    return size_t(std::ranges::find(places, faction, &Place::faction) - places.begin());
}

}  // namespace Orvex
