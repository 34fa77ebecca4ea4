#include "standins/server/Neighbourhood.h"

#include "protocol/server/World.pb.h"
#include "runtime/math/Geo.h"
#include "runtime/math/H3.h"
#include "standins/server/GameWorld.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using Coordinates::Point;

constexpr double kNeighbourhoodM = 1500;

// The record of the object's kind, and its field of that name; null when there is none.
std::pair<Message*, const FieldDescriptor*> FindField(Rpc::Entity& object, const char* name) {
    const auto* kind =
        object.GetReflection()->GetOneofFieldDescriptor(object, object.GetDescriptor()->oneof_decl(0));
    if (!kind) return {};
    return {object.GetReflection()->MutableMessage(&object, kind),
            kind->message_type()->FindFieldByName(name)};
}

// Each faction has the tiles within 7 of a point beyond the edge of the board.
Faction::FactionColor SectorOf(const int (&tile)[3]) {
    constexpr struct {
        Faction::FactionColor faction;
        int middle[3];
    } kSectors[] = {
        {Faction::RED, {-1, 8, -7}}, {Faction::YELLOW, {8, -7, -1}}, {Faction::BLUE, {-7, -1, 8}}};
    for (const auto& [faction, middle] : kSectors)
        if (std::abs(tile[0] - middle[0]) <= 7 && std::abs(tile[1] - middle[1]) <= 7 &&
            std::abs(tile[2] - middle[2]) <= 7)
            return faction;
    return Faction::UNSET_FACTION;
}

// A town centre with two rings of tiles, a third of them for each faction. The inner ring stands from the
// start.
void LayOutBoard(Rpc::SettlementProto& settlement) {
    constexpr std::array kResources{Resource::LUMBER, Resource::BRICK, Resource::GRAIN, Resource::WOOL,
                                    Resource::ORE};
    constexpr std::array kChits{6, 5, 9, 8, 4, 10, 3, 11, 5, 9, 6, 8};
    constexpr int kSteps[6][3] = {{0, 1, -1}, {-1, 1, 0}, {-1, 0, 1}, {0, -1, 1}, {1, -1, 0}, {1, 0, -1}};
    settlement.set_initialized(true);
    for (const int goal : {5, 10}) settlement.add_tile_contribution_at_level(goal);
    for (int ring = 1; ring <= 2; ++ring) {
        int at[3] = {ring, -ring, 0};
        for (int i = 0; i < 6 * ring; ++i) {
            const std::string place =
                std::to_string(at[0]) + "," + std::to_string(at[1]) + "," + std::to_string(at[2]);
            const Faction::FactionColor faction = SectorOf(at);
            auto& entry = *settlement.add_tiles();
            entry.set_key("[" + place + "]");
            auto& tile = *entry.mutable_value();
            tile.mutable_index()->set_x(at[0]);
            tile.mutable_index()->set_y(at[1]);
            tile.mutable_index()->set_z(at[2]);
            tile.set_resource(kResources[(i + ring) % kResources.size()]);
            tile.set_chit_value(kChits[i]);
            tile.set_earn_method(Rpc::DICE_ROLL);
            tile.set_faction(faction);
            tile.set_level(ring);
            tile.set_purchased(ring == 1);
            tile.set_required_contributions(ring == 1 ? 1 : 5);
            for (const auto side :
                 {Coordinates::HexVertIndexProto::LEFT, Coordinates::HexVertIndexProto::RIGHT}) {
                if (ring > 1) break;
                auto& corner = *settlement.add_plots();
                corner.set_key("[" + place + (side ? ",R]" : ",L]"));
                auto& plot = *corner.mutable_value();
                plot.mutable_index()->set_side(side);
                plot.mutable_index()->set_x(at[0]);
                plot.mutable_index()->set_y(at[1]);
                plot.mutable_index()->set_z(at[2]);
                plot.set_faction(faction);
            }
            for (int axis = 0; axis < 3; ++axis) at[axis] += kSteps[i / ring][axis];
        }
    }
}

void SetPoint(Point& point, LatLng place) {
    point.set_lat_degrees(place.Latitude);
    point.set_lon_degrees(place.Longitude);
}

// A site of a neighbourhood as it is now.
MapObject Place(const Site& site, const Point& centre, int64_t now) {
    MapObject entry;
    Rpc::Entity& object = *entry.mutable_object() = site.object();
    LatLng place = Move({centre.lat_degrees(), centre.lon_degrees()},
                        std::hypot(site.metres_east(), site.metres_north()),
                        glm::degrees(std::atan2(site.metres_east(), site.metres_north())));
    if (const auto [record, until] = FindField(object, "visible_until"); until) {
        const int64_t stay = std::max<int64_t>(1, record->GetReflection()->GetUInt64(*record, until));
        const int64_t turn = now / stay;
        object.set_id(object.id() + "-" + std::to_string(turn));
        entry.set_gone_at((turn + 1) * stay);
        record->GetReflection()->SetUInt64(record, until, entry.gone_at());
        place = Move(place, turn * 37 % 60, turn * 101 % 360);  // never quite where the last one was
    }
    SetPoint(*entry.mutable_place(), place);
    if (const auto [record, point] = FindField(object, "point"); point)
        record->GetReflection()->MutableMessage(record, point)->CopyFrom(entry.place());
    if (object.has_park_region()) object.mutable_park_region()->add_hex_ids(geoToH3(place, 10));
    if (object.static_object().has_settlement_info())
        LayOutBoard(*object.mutable_static_object()->mutable_settlement_info());
    return entry;
}

}  // namespace

double DistanceM(const ViewPoint& view, const Point& place) {
    constexpr double kMetresPerDegree = 111195;
    const double north = place.lat_degrees() - view.latitudeDeg;
    const double east = std::remainder(place.lon_degrees() - view.longitudeDeg, 360) *
                        std::cos(glm::radians(view.latitudeDeg));
    return kMetresPerDegree * std::hypot(north, east);
}

void Populate(GameWorld& world, const ViewPoint& view) {
    World& state = world.MutableState();
    const auto near = [&](const Point& centre) { return DistanceM(view, centre) < kNeighbourhoodM; };
    if (std::ranges::none_of(state.neighbourhoods(), near))
        SetPoint(*state.add_neighbourhoods(), {view.latitudeDeg, view.longitudeDeg});
    auto& objects = *state.mutable_map_objects();
    for (auto entry = objects.begin(); entry != objects.end();) {
        const int64_t goneAt = entry->second.gone_at();
        entry = goneAt && goneAt <= world.Seconds() ? objects.erase(entry) : std::next(entry);
    }
    for (int i = 0; i < state.neighbourhoods_size(); ++i) {
        if (!near(state.neighbourhoods(i))) continue;
        for (const Site& site : world.Rules().site()) {
            MapObject entry = Place(site, state.neighbourhoods(i), world.Seconds());
            const std::string id = entry.object().id() + "-" + std::to_string(i);
            if (objects.contains(id)) continue;
            entry.mutable_object()->set_id(id);
            entry.set_changed(world.NextChange());
            objects[id] = std::move(entry);
        }
    }
}

}  // namespace Orvex::StandIns
