#pragma once

#include "protocol/Forward.h"
#include "standins/plugin/GameServer.h"

namespace Orvex::StandIns {

class GameWorld;
class Player;

// False as long as nobody knows where the player is.
bool IsSomewhere(const ViewPoint& view);
double DistanceM(const ViewPoint& view, const Coordinates::Point& place);

// Settles the land where nobody has played yet, and puts people, shrubs and treasure where others have gone.
void Populate(GameWorld& world, const ViewPoint& view);

// The player's treasure map leads to that place, all of it covered.
Inventory::TreasureMapProto& LeadTo(Player& player, const std::string& card, const MapObject& place);
// A whole treasure map. Says to which settlement it leads: the nearest.
std::string GiveTreasure(Player& player);

}  // namespace Orvex::StandIns
