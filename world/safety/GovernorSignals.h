#pragma once

#include <glm/vec3.hpp>

#include "engine/text/EnumNames.h"
#include "runtime/math/LatLng.h"

namespace Orvex {

// Where a position of the player comes from.
NAMED_ENUM(PositionSource, int32_t, DeviceManager, PostToServer, ServerReply, Joystick, SpeedTest)

// The player's figure has another place to go to, on the map's node and on Earth.
struct PlayerPositionUpdated {
    glm::vec3 Position{0};
    Corvane::Platform::Maps::LatLng LatLng;
    PositionSource Source{};
};

// The governor sleeps while the player sends a totem ahead.
struct SnoozeBegin {};
struct SnoozeEnd {};

// The player travels at more than 20, 50 or 100 miles per hour, and no longer does.
struct OverSpeedLimitLow {};
struct OverSpeedLimitLowEnd {};
struct OverSpeedLimitMed {};
struct OverSpeedLimitMedEnd {};
struct OverSpeedLimitHi {};
struct OverSpeedLimitHiEnd {};
struct AreYouDriving {};
struct YouAreNotDriving {};
// The same as the server sees it.
struct ServerOverspeedBegin {};
struct ServerOverspeedEnd {};

}  // namespace Orvex
