#pragma once

#include "engine/physics/RigidBody.h"

namespace Orvex {

// What dice come across on the board of a dice game, besides its tiles. Houses and roads stay where they are
// until the board is shaken.
class DiceMinigameRoad : public Component {};
class DiceMinigameHouse : public Component {};
class DiceMinigameWater : public Component {};

// Stands in the way until a die hits him.
class DiceMinigameRobber : public Component {
public:
    void OnCreate() override;

private:
    void OnHit(const Collider& other);

    Ref<RigidBody> _body;
    bool _isInWater = false;
};

}  // namespace Orvex
