#pragma once

#include <array>

#include "services/player/ScoreResponse.h"

namespace Orvex {

// How the factions stand, the best first. Equals stand in the order red, blue, yellow.
struct Standings {
    struct Place {
        Faction::FactionColor faction;
        int64_t score;
    };
    std::array<Place, 3> places;

    explicit Standings(const ScoreResponse& scores);
    // Unset while nobody is ahead of both others.
    Faction::FactionColor Leader() const { return Lead() ? places[0].faction : Faction::FactionColor(0); }
    int64_t Lead() const { return places[0].score - places[1].score; }
    // From 0; 3 for those without a faction.
    size_t PlaceOf(Faction::FactionColor faction) const;
};

}  // namespace Orvex
