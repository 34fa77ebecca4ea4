#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// How good a friend somebody on the map is: as many pips as the level, up to five.
class NpcFriendshipLevelImage : public Picture {
public:
    void SetFriendLevel(int level) { SetIcon("rank" + std::to_string(std::clamp(level, 1, 5))); }
};

}  // namespace Orvex
