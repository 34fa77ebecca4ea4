#include "standins/server/Neighbourhood.h"

#include "protocol/server/World.pb.h"
#include "runtime/math/Geo.h"
#include "standins/server/GameWorld.h"

namespace Orvex::StandIns {

const Coordinates::Point* PositionOf(const Rpc::Entity& object) {
    const auto* kind =
        object.GetReflection()->GetOneofFieldDescriptor(object, object.GetDescriptor()->oneof_decl(0));
    if (!kind) return nullptr;
    const Message& record = object.GetReflection()->GetMessage(object, kind);
    const auto* point = record.GetDescriptor()->FindFieldByName("point");
    return point ? &dynamic_cast<const Coordinates::Point&>(record.GetReflection()->GetMessage(record, point))
                 : nullptr;
}

double DistanceM(const ViewPoint& view, const Coordinates::Point& point) {
    constexpr double kMetresPerDegree = 111195;
    const double north = point.lat_degrees() - view.latitudeDeg;
    const double east = std::remainder(point.lon_degrees() - view.longitudeDeg, 360) *
                        std::cos(glm::radians(view.latitudeDeg));
    return kMetresPerDegree * std::hypot(north, east);
}

}  // namespace Orvex::StandIns
