/*
 * Plays a made-up journey to the governor, one position signal per frame, then dumps the recorded
 * samples.
 */
#include "world/safety/MovementTester.h"

#include "engine/core/Log.h"
#include "world/safety/Governor.h"
#include "world/scene/Map.h"

namespace Orvex {

void MovementTester::OnEnable() {
    // Resets the target too, so testEndPos must be set after enabling.
    _testStartPos = testEndPos = Host().Position();
    _testElapsedTime = 0;
}

void MovementTester::OnUpdate() {
    if (!movementTest) return;
    const float seconds = Loop().clock.realDelta;
    _testElapsedTime += seconds;
    const glm::vec3 before = Host().Position();
    // The last step may pass the target, as mix doesn't clamp: 10.1 of 10 seconds gives 1.01.
    const glm::vec3 now = glm::mix(_testStartPos, testEndPos, _testElapsedTime / testDuration);
    Host().SetPosition(now);
    _currSpeed = seconds > 0 ? glm::distance(before, now) / seconds : 0;
    const glm::vec3 place = _map->Host().ToLocal(now);
    Fire(PlayerPositionUpdated{place, _map->GetLatLngFromMap(place), PositionSource::SpeedTest});
    if (_testElapsedTime <= testDuration) return;
    movementTest = false;
    _governor->DumpLocations();
    Log::Error("halt (if pause on error is selected)");
}

}  // namespace Orvex
