/*
 * Reads the place and end time of a record of whichever kind through protobuf reflection. RecordOf
 * picks the member of the oneof that is set and FieldOf looks up a field by name, so a kind
 * without that field gives null.
 */
#include "world/objects/MapEntity.h"

#include "protocol/world/Mapobjectentity.pb.h"

namespace Orvex {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// The record of its kind, or null.
static const Message* RecordOf(const Rpc::Entity& entity) {
    const auto* kind = entity.GetReflection()->GetOneofFieldDescriptor(
        entity, Rpc::Entity::descriptor()->FindOneofByName("object_type"));
    return kind ? &entity.GetReflection()->GetMessage(entity, kind) : nullptr;
}
static const FieldDescriptor* FieldOf(const Message* record, const char* name) {
    return record ? record->GetDescriptor()->FindFieldByName(name) : nullptr;
}

// The pointer leads into the entity and lasts no longer than it. A record whose point is unset
// gives the default point, not null.
const Coordinates::Point* PointOf(const Rpc::Entity& entity) {
    const Message* record = RecordOf(entity);
    const FieldDescriptor* point = FieldOf(record, "point");
    return point
               ? static_cast<const Coordinates::Point*>(&record->GetReflection()->GetMessage(*record, point))
               : nullptr;
}

LatLng PlaceOf(const Coordinates::Point& point) { return {point.lat_degrees(), point.lon_degrees()}; }

LatLng PlaceOf(const Rpc::Entity& entity) {
    if (entity.has_personal_park_play_tile()) {
        const auto& tile = entity.personal_park_play_tile();
        return {tile.lat_degrees(), tile.lon_degrees()};
    }
    // For other kinds road_object() is an empty default with 0 points, so they go on to the lookup
    // below.
    if (entity.road_object().line().points_size()) return PlaceOf(entity.road_object().line().points(0));
    const Coordinates::Point* point = PointOf(entity);
    return point ? PlaceOf(*point) : LatLng{};
}

std::optional<uint64_t> VisibleUntil(const Rpc::Entity& entity) {
    const Message* record = RecordOf(entity);
    const FieldDescriptor* until = FieldOf(record, "visible_until");
    if (!until) return std::nullopt;
    // GetUInt64 needs the field to be a uint64 in each kind that has it. Unset, it reads as its
    // default, not as none.
    return record->GetReflection()->GetUInt64(*record, until);
}

}  // namespace Orvex
