/*
 * Describes one thing relative to the player: its kind, place, distance and direction. The
 * constructors take an entity from the map or a settlement from other messages, for which
 * SetSettlement builds a small entity. Direction and distance mean something only after Update,
 * which has to run again whenever the player moves or turns. BearingToDirection and ToString then
 * put the stored numbers into words.
 */
#include "world/objects/NearbyMapObject.h"

#include "engine/text/Format.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "runtime/math/Geo.h"

namespace Orvex {

using Kind = NearbyMapObject::NearbyObjectType;

static Kind KindOf(const Rpc::Entity& entity) {
    switch (entity.object_type_case()) {
        case Rpc::Entity::kStaticObject:
            // A static object that is neither of the two becomes UnknownStatic, not Undiscovered.
            return entity.static_object().has_resource_center_info() ? Kind::ResourceCenter
                   : entity.static_object().has_settlement_info()    ? Kind::Settlement
                                                                     : Kind::UnknownStatic;
        case Rpc::Entity::kNpcObject:
            return Kind::Npc;
        case Rpc::Entity::kTreasureMap:
            return Kind::TreasureMap;
        case Rpc::Entity::kScrollObject:
            return Kind::Scroll;
        case Rpc::Entity::kPersonalSettlement:
            return Kind::PersonalSettlement;
        default:
            return Kind::Undiscovered;
    }
}

// Type is worked out from the member, as the parameter has been moved from by then. This needs
// MapEntity to be declared before Type.
NearbyMapObject::NearbyMapObject(Orvex::MapEntity entity)
    : MapEntity(std::move(entity)), Type(KindOf(*MapEntity)) {
    // Kinds that KindOf doesn't name keep the default LatLng.
    if (Type != Kind::Undiscovered) LatLng = PlaceOf(*MapEntity);
}

NearbyMapObject::NearbyMapObject(const Rpc::StaticMapObjectProto& settlement) {
    SetSettlement(settlement.id(), settlement.title(), settlement.lat_degrees(), settlement.lon_degrees());
}

NearbyMapObject::NearbyMapObject(const Rpc::StrategySettlement& settlement) {
    const auto& data = settlement.map_data();
    SetSettlement(data.settlement_id(), data.name(), data.lat_degrees(), data.lon_degrees());
    IsFabledHarvest = data.has_fabled_harvest();
}

void NearbyMapObject::SetSettlement(const std::string& id, const std::string& title, double latitude,
                                    double longitude) {
    // Holds just the id and title, enough for Title and the harvest lookup. The place is in LatLng
    // alone, so PlaceOf on this entity wouldn't find it.
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(id);
    entity->mutable_static_object()->set_title(title);
    MapEntity = std::move(entity);
    Type = Kind::Settlement;
    LatLng = {latitude, longitude};
}

// Empty for kinds that aren't static. The reference lives as long as the entity.
const std::string& NearbyMapObject::Title() const { return MapEntity->static_object().title(); }

// Adds one turn at most, so the input must be above -360.
static double Positive(double degrees) { return degrees < 0 ? degrees + 360 : degrees; }

void NearbyMapObject::Update(const Orvex::LatLng& player, const glm::vec3& playerHeading,
                             const std::function<bool(const std::string&)>& isHarvested) {
    // With x as east and z as north this counts clockwise from north: facing west, x = -1 and z =
    // 0, gives -90 and so 270.
    Heading = Positive(glm::degrees(std::atan2(double(playerHeading.x), double(playerHeading.z))));
    Bearing = DegreeBearing(player.Latitude, player.Longitude, LatLng.Latitude, LatLng.Longitude);
    // 0 is straight ahead. Heading 350 and bearing 10 give -340, so 20 to the right.
    RelativeBearing = Positive(Bearing - Heading);
    // Quadrants are centred on ahead, right, behind and left. 100 gives eighth 2, then 3 / 2 = 1;
    // 320 gives eighth 7, then 8 / 2 = 4, which % 4 brings back to 0.
    BearingQuadrant = NearbyMapObjectQuadrant((int(RelativeBearing / 45) + 1) / 2 % 4);
    Distance = LatLongToDistance(player.Latitude, player.Longitude, LatLng.Latitude, LatLng.Longitude);
    // Update doesn't turn Undiscovered back into the former kind; a newly built object starts from
    // its entity again.
    if ((Type == Kind::ResourceCenter || Type == Kind::Settlement) && !isHarvested(MapEntity->id()))
        Type = Kind::Undiscovered;
}

std::string_view NearbyMapObject::BearingToDirection(bool useAbsolute, bool abbreviated) const {
    constexpr std::string_view kNames[] = {"North",     "Northeast", "East",      "Southeast", "South",
                                           "Southwest", "West",      "Northwest", "North"};
    constexpr std::string_view kLetters[] = {"N", "NE", "E", "SE", "S", "SW", "W", "NW", "N"};
    // The index is cut, not rounded: 100 / 45 gives 2, East. Angles must lie from 0 to 360, and
    // the ninth entry is for 360 itself, which a tiny negative angle can become by rounding in
    // Positive.
    return (abbreviated ? kLetters : kNames)[int((useAbsolute ? Bearing : RelativeBearing) / 45)];
}

std::string NearbyMapObject::ToString() const {
    // The last value is the uncut eighth from which BearingToDirection takes its relative index.
    return Format(Culture::Invariant(),
                  "{0} - <b>{1}</b> {2:0}° {3:0}m\nPlayer Facing {4:0}° Object Bearing: {5:0}° 8th: {6}",
                  EnumName(BearingQuadrant), EnumName(Type), RelativeBearing, Distance, Heading, Bearing,
                  RelativeBearing / 45);
}

}  // namespace Orvex
