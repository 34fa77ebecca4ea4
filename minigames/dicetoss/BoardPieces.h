#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// What dice come across on the board of a dice game, besides its tiles.
class DiceMinigameRoad : public Component {};
class DiceMinigameHouse : public Component {};
class DiceMinigameRobber : public Component {};
class DiceMinigameWater : public Component {};

}  // namespace Orvex
