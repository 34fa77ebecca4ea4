#pragma once

#include "economy/cards/CardTakers.h"
#include "engine/core/Node.h"

// Time for a first lesson about something on the map. Whoever teaches listens, and then goes on with that thing;
// without a teacher the player just uses it.
namespace Orvex {

class MapPickup;

struct ShrubTutorialDue {
    MapPickup& Shrub;
};
struct ResourceCenterTutorialDue {
    Ref<Node> Place;  // under fog
};
struct ParkTutorialDue {
    Ref<Node> Tile;
};

}  // namespace Orvex
