#pragma once

#include <functional>

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;

// The player looks into a place: its banner comes, and whoever waits for that goes on.
struct GPSInRangeSignal {
    std::shared_ptr<const Rpc::Entity> Place;
    std::function<void()> Finished = {};
};
struct GPSOutOfRangeSignal {
    std::shared_ptr<const Rpc::Entity> Place;
};

struct GPSCoords {
    double Latitude = 0, Longitude = 0;
};

// How far the player reaches on the map, in metres.
class GPSProvider : public Service {
public:
    void OnCreate() override;
    // Of the avatar, further with a boost, or of the totem while the player acts through it.
    float InteractionRange() const;
    // For what the player puts on the map.
    float PlacementRange() const;

    // Older rules count degrees as if the Earth was flat, in units of their own.
    static constexpr double LatLongDegreesToWorldUnits = 55479.1722;
    static constexpr double WorldUnitsToLatLongDegrees = 1 / LatLongDegreesToWorldUnits;
    static constexpr double Legacy_LatLongDegreesToWorldUnits = 910800;
    // Whether a place of that radius, in degrees, is in reach from here or from another place.
    bool InRange(const GPSCoords& place, std::optional<GPSCoords> from = {}, double radius = 0,
                 bool forcePlayerCheck = false) const;
    double Distance(const GPSCoords& place, bool inWorldUnits = false) const;
    void SetLatLong(const GPSCoords& here) { _here = here; }
    const GPSCoords& Here() const { return _here; }
    static float GetTimeToUpdatePolling(float distance) { return distance / 12500; }

private:
    static float Clamped(float range, const char* whose);

    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InventoryManager> _inventoryManager;
    bool _totemActivated = false;
    GPSCoords _here;
};

}  // namespace Orvex
