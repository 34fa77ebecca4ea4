#pragma once

#include "app/screens/ScreenSignals.h"
#include "economy/EconomySignals.h"
#include "engine/core/Scoped.h"

namespace Orvex {

class InventoryManager;

// What the player's boosts do on the map. Whoever shows the map binds it.
class IBoostEffects {
public:
    virtual ~IBoostEffects() = default;
    virtual void ShowScout(bool shown) = 0;      // the bird that fetches what lies about
    virtual void SearchForTargets() = 0;         // what lies about already announces itself
    virtual void SetRangeBoosted(bool on) = 0;   // the wider ring around the player
    virtual void SetParkHarvester(bool on) = 0;  // parks give more
};

// Follows the player's boosts and the map's screen.
class PlayerBoostEffectsController : public Service {
public:
    void OnCreate() override;
    // Whether the bird is there to fetch something that has just appeared.
    bool IsScouting() const { return _isShowing; }
    // The bird has fetched something: its boost shows that.
    void ReportScouted();

private:
    void Refresh();

    Inject<IBoostEffects> _effects{Need::Optional};
    Inject<InventoryManager> _inventoryManager;
    bool _isOnMap = false, _isShowing = false, _hasRange = false, _hasParks = false;
};

}  // namespace Orvex
