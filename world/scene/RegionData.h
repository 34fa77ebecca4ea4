#pragma once

#include "maps/TileSelection.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/math/LatLng.h"

namespace Orvex {

// A region in which factions compete, and how a map shows all of it.
struct RegionData {
    // The place is what it was looked up for: where the player stands, or one of his settlements.
    RegionData(Rpc::RegionMapObjectProto region, const LatLng& place);

    Rpc::RegionMapObjectProto RegionProto;
    LatLng Place, MidPointLatLng;
    float DefaultDistance = 0;  // metres, from corner to corner
    Corvane::Platform::Maps::ViewPoint CustomView{};

    const std::string& RegionId() const { return RegionProto.region_id(); }
    const std::string& RegionChatID() const { return RegionProto.chat_poi_name(); }
};

}  // namespace Orvex
