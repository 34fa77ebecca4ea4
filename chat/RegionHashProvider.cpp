/*
 * Builds the names of the chat regions from the player's region id and faction, and takes the
 * display name from the nearest place.
 */
#include "chat/RegionHashProvider.h"

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "services/RegionMapApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

RegionInfo RegionHashProvider::GetCurrentRegion() {
    static constexpr std::pair<Faction::FactionColor, const char*> kRooms[] = {
        {Faction::RED, ".c_red"}, {Faction::BLUE, ".c_blue"}, {Faction::YELLOW, ".c_yellow"}};
    // With region id "12" a red player gets "orv_12.c_red" and "orv_12.c_all".
    const std::string region = "orv_" + _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    // A faction outside the table matches nothing, so the faction's hash keeps its last value.
    for (const auto& [faction, room] : kRooms)
        if (faction == _playerApi->PlayerFaction()) _info.FactionRegionHash = region + room;
    _info.CrossFactionRegionHash = region + ".c_all";
    if (const auto nearest = _regions->Nearest()) _info.RegionName = nearest->chat_poi_name();
    return _info;
}

}  // namespace Orvex
