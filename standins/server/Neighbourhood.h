#pragma once

#include "protocol/Forward.h"
#include "standins/plugin/GameServer.h"

namespace Orvex::StandIns {

class GameWorld;

double DistanceM(const ViewPoint& view, const Coordinates::Point& place);

// Settles the land where nobody has played yet, and puts people, shrubs and treasure where others have gone.
void Populate(GameWorld& world, const ViewPoint& view);

}  // namespace Orvex::StandIns
