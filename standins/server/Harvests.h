#pragma once

#include "protocol/server/World.pb.h"

namespace Orvex::StandIns {

class GameWorld;

// Settlements take turns with Fabled Harvests; each knows of its own when clients look at it.
void AnnounceHarvests(GameWorld& world);
// Where one goes on; null if none does.
const Rpc::Entity* PlaceOfHarvest(const GameWorld& world);

// The event with all that its guests have done until now: they come, get ready, and throw dice at what is
// still lacking; also when its place has the next one already. Null when nobody knows of that id.
Harvest* FindHarvest(GameWorld& world, const std::string& id);

FabledHarvest::FabledHarvestRoomProto* FindRoom(Harvest& harvest, int64_t id);
FabledHarvest::PlayerFabledHarvestStateProto* FindIn(FabledHarvest::FabledHarvestRoomProto& room,
                                                     const std::string& player);
// A room for somebody who comes now. Some who live in this world will come, too.
FabledHarvest::FabledHarvestRoomProto& OpenRoom(GameWorld& world, Harvest& harvest,
                                                const std::string& player);
void Enter(FabledHarvest::FabledHarvestRoomProto& room, const std::string& player, bool isTotem);
void Book(GameWorld& world, Harvest& harvest, FabledHarvest::FabledHarvestRoomProto& room,
          const std::string& player, const FabledHarvest::FabledHarvestDiceRollProto& roll);

}  // namespace Orvex::StandIns
