#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class GPSProvider;
class Map;
class WorldTargetController;
struct TargetActivated;

// Notices when whom the player follows, the avatar or the totem, comes near enough to use a place.
class PoiRangeTracker : public Component {
public:
    float radius = 7;  // of the place itself, in scene units

    bool InRange() const { return _inRange; }
    float SqrLen() const;  // the square of how far they are away
    HandlerList<> EnteredRange, LeftRange;

    // Looks now; otherwise that happens from time to time, for each place at another.
    void UpdateRange();
    bool CalculateInRange(const glm::vec3& position) const;
    // So far away that nobody there still means this place.
    bool CalculateTooFarRange(const glm::vec3& position) const;

    void OnCreate() override;
    void OnUpdate() override;

private:
    float SqrDistance(const glm::vec3& position) const;
    float SqrReach() const;

    Inject<GPSProvider> _gps;
    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    double _nextCheck = 0;
    bool _inRange = false;
};

}  // namespace Orvex
