/*
 * Works out how far the player reaches in metres and whether a place lies within that. The radii
 * come from the game master template, a scout boost widens them, and two signals switch between
 * the reach of the avatar and that of the totem.
 */
#include "world/scene/GPSProvider.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "world/WorldSignals.h"

namespace Orvex {

void GPSProvider::OnCreate() {
    On<TotemModeActivated>([this] { _totemActivated = true; });
    On<TotemModeDeactivated>([this] { _totemActivated = false; });
}

// A radius of 10 becomes 15 and one of 600 becomes 500, each with a warning that names whose it
// is.
float GPSProvider::Clamped(float range, const char* whose) {
    constexpr float kLeast = 15, kMost = 500;
    const float clamped = std::clamp(range, kLeast, kMost);
    if (clamped != range)
        Log::Warning(Format(Culture::Invariant(), "{0} RANGE TOO {1} {2} - resetting to {3}", whose,
                            range < clamped ? "LOW" : "HIGH", range, clamped));
    return clamped;
}

float GPSProvider::InteractionRange() const {
    const auto& radii = _gmt->PlayerProperties();
    if (_totemActivated) return Clamped(float(radii.totem_affect_radius()), "totem");
    // The boost is multiplied in as it is, so it acts as a factor: 40 metres with 1.5 make 60.
    const float boost =
        _inventoryManager->IsBoostActive(Modifier::SCOUT) ? _gmt->GetGreaterRangeBoostPercent() : 1;
    return Clamped(float(radii.player_affect_radius()) * boost, "player");
}

float GPSProvider::PlacementRange() const {
    return Clamped(float(_gmt->PlayerProperties().placement_affect_radius()), "placement");
}

double GPSProvider::Distance(const GPSCoords& place, bool inWorldUnits) const {
    const double degrees = std::hypot(_here.Latitude - place.Latitude, _here.Longitude - place.Longitude);
    return inWorldUnits ? degrees * LatLongDegreesToWorldUnits : degrees;
}

bool GPSProvider::InRange(const GPSCoords& place, std::optional<GPSCoords> from, double radius,
                          bool forcePlayerCheck) const {
    // Takes the raw radii, without the limits of Clamped. forcePlayerCheck asks for the avatar's
    // reach even in totem mode.
    const auto& radii = _gmt->PlayerProperties();
    const bool own = !_totemActivated || forcePlayerCheck;
    double reach = own ? radii.player_affect_radius() : radii.totem_affect_radius();
    if (_inventoryManager->IsBoostActive(Modifier::SCOUT)) reach *= _gmt->GetGreaterRangeBoostPercent();
    const GPSCoords here = from.value_or(_here);
    const double away = std::hypot(here.Latitude - place.Latitude, here.Longitude - place.Longitude);
    // The radius is still in degrees here, so it comes off before the conversion: 0.001 away with
    // a radius of 0.0004 leaves about 33.3, within a reach of 40.
    return (away - radius) * LatLongDegreesToWorldUnits < reach;
}

}  // namespace Orvex
