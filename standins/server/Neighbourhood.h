#pragma once

#include "standins/plugin/GameServer.h"

namespace Orvex {
namespace Coordinates {
class Point;
}
namespace Rpc {
class Entity;
}
}  // namespace Orvex

namespace Orvex::StandIns {

class GameWorld;

// Where a map object stands; null for one that has no single place.
const Coordinates::Point* PositionOf(const Rpc::Entity& object);

double DistanceM(const ViewPoint& view, const Coordinates::Point& point);

// Settles the land around a place where nobody has played yet.
void Settle(GameWorld& world, const ViewPoint& view);

}  // namespace Orvex::StandIns
