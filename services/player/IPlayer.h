#pragma once

#include "protocol/Forward.h"

namespace Orvex {

// What every screen may ask about the player.
class IPlayerApi {
public:
    virtual ~IPlayerApi() = default;
    // Unset until the server has told.
    virtual Faction::FactionColor PlayerFaction() const = 0;
};

class IPlayerProfileManager {
public:
    virtual ~IPlayerProfileManager() = default;
    // By the player's level.
    virtual bool CheckFeatureUnlocked(Feature::Feature feature) const = 0;
};

}  // namespace Orvex
