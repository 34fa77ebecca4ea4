/*
 * Checks at random intervals whether the active target is within reach of this place, and runs
 * EnteredRange or LeftRange when the answer changes. Distances are compared as squares, which
 * spares the root.
 */
#include "world/objects/PoiRangeTracker.h"

#include "runtime/math/Random.h"
#include "world/camera/WorldTargetController.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/Map.h"

namespace Orvex {

void PoiRangeTracker::OnCreate() {
    // A new target is looked at on the next update instead of after the rest of the interval.
    On<TargetActivated>([this] { _nextCheck = 0; });
}

void PoiRangeTracker::OnUpdate() {
    if (Loop().clock.gameTime < _nextCheck) return;
    constexpr float kMostSeconds = 0.5f;
    _nextCheck = Loop().clock.gameTime + OrvRandom::Range(0.f, kMostSeconds);
    UpdateRange();
}

float PoiRangeTracker::SqrDistance(const glm::vec3& position) const {
    // Height is dropped, so only the distance on the ground counts.
    const glm::vec3 way = (position - Host().Position()) * glm::vec3(1, 0, 1);
    return glm::dot(way, way);
}
float PoiRangeTracker::SqrLen() const {
    IWorldTarget* target = _targets->ActiveTarget();
    // Without a target this is 0, which looks like standing on the spot; InRange tells the two
    // apart.
    return target ? SqrDistance(target->WorldTransform().Position()) : 0;
}
float PoiRangeTracker::SqrReach() const {
    const float reach = radius + _map->MetersToSceneUnits(_gps->InteractionRange());
    return reach * reach;
}
bool PoiRangeTracker::CalculateInRange(const glm::vec3& position) const {
    return SqrDistance(position) <= SqrReach();
}
bool PoiRangeTracker::CalculateTooFarRange(const glm::vec3& position) const {
    // The factor applies to squares, so the limit is about 3.46 times the reach: a reach of 40
    // gives 12 * 1600 = 19200, or some 139 units.
    return SqrDistance(position) >= 12 * SqrReach();
}

void PoiRangeTracker::UpdateRange() {
    IWorldTarget* target = _targets->ActiveTarget();
    const bool near = target && CalculateInRange(target->WorldTransform().Position());
    // The new state is stored before the handlers run, so they already see it in InRange.
    if (near == std::exchange(_inRange, near)) return;
    (near ? EnteredRange : LeftRange).Run();
}

}  // namespace Orvex
