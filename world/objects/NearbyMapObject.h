#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <string>

#include "engine/text/EnumNames.h"
#include "protocol/Forward.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

// Something on the map as the player sees it: how far it is, and in which direction.
class NearbyMapObject {
public:
    enum class NearbyObjectType {
        Undiscovered,
        Scroll,
        TreasureMap,
        Npc,
        PersonalSettlement,
        ResourceCenter,
        Settlement,
        UnknownStatic,
        UnknownDynamic
    };
    // Relative to where the player goes.
    enum class NearbyMapObjectQuadrant { Ahead, Right, Behind, Left };

    explicit NearbyMapObject(Orvex::MapEntity entity);
    explicit NearbyMapObject(const Rpc::StaticMapObjectProto& settlement);
    explicit NearbyMapObject(const Rpc::StrategySettlement& settlement);

    // A place that the player hasn't harvested becomes an undiscovered one, for good.
    void Update(const LatLng& player, const glm::vec3& playerHeading,
                const std::function<bool(const std::string& id)>& isHarvested);
    // "Northeast" or "NE". The sector begins at the direction that it is named after.
    std::string_view BearingToDirection(bool useAbsolute, bool abbreviated) const;
    std::string ToString() const;

    const std::string& Title() const;

    Orvex::MapEntity MapEntity;
    NearbyObjectType Type = NearbyObjectType::Undiscovered;
    Orvex::LatLng LatLng;
    double Distance = 0;         // metres
    double Heading = 0;          // of the player; this and the following in degrees clockwise from north
    double Bearing = 0;          // from the player
    double RelativeBearing = 0;  // to the player's heading
    NearbyMapObjectQuadrant BearingQuadrant = NearbyMapObjectQuadrant::Ahead;
    bool IsFabledHarvest = false;

private:
    void SetSettlement(const std::string& id, const std::string& title, double latitude, double longitude);
};

ENUM_NAMES(NearbyMapObject::NearbyObjectType, Undiscovered, Scroll, TreasureMap, Npc, PersonalSettlement,
           ResourceCenter, Settlement, UnknownStatic, UnknownDynamic)
ENUM_NAMES(NearbyMapObject::NearbyMapObjectQuadrant, Ahead, Right, Behind, Left)

}  // namespace Orvex
