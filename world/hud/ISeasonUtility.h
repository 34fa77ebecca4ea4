#pragma once

namespace Orvex {

// What the map wants to know of the season. A season that runs, as long as nobody knows better.
class ISeasonUtility {
public:
    virtual ~ISeasonUtility() = default;
    virtual bool HasCurrentSeason() const { return true; }
    virtual float CurrentMinigameBonusMultiplier() const { return 1; }
};

}  // namespace Orvex
