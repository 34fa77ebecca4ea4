#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// How far the player is on the way to the next level, as a ring.
class PlayerProfileXpRadial : public Component {
public:
    void OnEnable() override;

private:
    void Refresh();
    Slot<Picture> _ring{this, "ring"};
};

}  // namespace Orvex
