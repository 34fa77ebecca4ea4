#pragma once

#include "protocol/Forward.h"
#include "world/effects/Effects.h"

namespace Orvex {

// Medallions rise from a building that earned them, hang in front of the player for a moment and fly to their
// faction's banner. The very first ones are explained there.
struct VPExplosionVFX {
    Faction::FactionColor faction{};
    int vpCount = 0;
    bool isBonus = false;
    glm::vec3 from{0};
    FlightTarget to;
    bool isIntroTutorial = false;
    std::function<void()> exploded, rebound = {};
    std::function<void()> arrived = {};  // for each medallion
    bool showHeroPath = false;           // as a line, for whoever works on it
};
Task<> Play(Effects& stage, VPExplosionVFX points);

// The same over the whole screen, for points that came from elsewhere.
struct VictoryPointUIVFX {
    Faction::FactionColor faction{};
    int vpCount = 0;
    bool isBonus = false;
    FlightTarget to;
    std::function<void()> rebound = {}, arrived = {};
};
Task<> Play(Effects& stage, VictoryPointUIVFX points);

}  // namespace Orvex
