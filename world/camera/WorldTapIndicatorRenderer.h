#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// A ring that spreads on the ground where the player has tapped it, and is gone after a second.
class WorldTapIndicatorRenderer : public Component {
public:
    void OnCreate() override;
};

}  // namespace Orvex
