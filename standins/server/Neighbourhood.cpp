#include "standins/server/Neighbourhood.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/math/Geo.h"
#include "runtime/math/H3.h"
#include "services/inventory/Currency.h"
#include "standins/server/Harvests.h"
#include "standins/server/Player.h"
#include "standins/server/Settlement.h"
#include "standins/server/town/Town.h"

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
        const int most = object.has_npc_object() ? 30 : 60;
        place = Move(place, turn * 37 % most, turn * 101 % 360);  // never quite where the last one was
    }
    SetPoint(*entry.mutable_place(), place);
    return entry;
}

// Parks lie where the map has one, all else stands beside a street, away from other things. What finds no
// such spot nearby stays where it was to be.
void FindSpot(const GameWorld& world, const Point& centre, MapObject& entry) {
    constexpr double kApartM = 12, kNearM = 150;
    constexpr int kTries = 12;
    Rpc::Entity& object = *entry.mutable_object();
    const LatLng wish{entry.place().lat_degrees(), entry.place().lon_degrees()};
    for (int i = 0; i < kTries; ++i) {
        const LatLng spot =
            Town::NearestSpot(Move(wish, 10 * i, 137 * i),
                              object.has_park_region() ? Town::Spot::Park : Town::Spot::StreetSide);
        const ViewPoint there{spot.Longitude, spot.Latitude};
        const bool taken = std::ranges::any_of(world.State().map_objects(), [&](const auto& other) {
            return DistanceM(there, other.second.place()) < kApartM;
        });
        // People keep off the player's toes.
        const bool isTooNear = object.has_npc_object() && DistanceM(there, centre) < 2 * kApartM;
        if (taken || isTooNear || DistanceM(there, entry.place()) > kNearM) continue;
        SetPoint(*entry.mutable_place(), spot);
        break;
    }
    if (const auto [record, point] = FindField(object, "point"); point)
        record->GetReflection()->MutableMessage(record, point)->CopyFrom(entry.place());
    if (!object.has_park_region()) return;
    // Streets and rivers cut parks into pieces.
    const LatLng middle{entry.place().lat_degrees(), entry.place().lon_degrees()};
    auto& cells = *object.mutable_park_region()->mutable_hex_ids();
    for (const H3Index cell : h3ToChildren(geoToH3(middle, 9), 12))
        if (Town::IsGreen(h3ToGeo(cell))) cells.Add(int64_t(cell));
    if (cells.empty()) cells.Add(int64_t(geoToH3(middle, 12)));
}

// A new town. Those who live here have begun it, and sit in its council.
void Found(GameWorld& world, const std::string& id, Rpc::SettlementProto& town) {
    LayOutBoard(town, world.Settings<Gmt::SettlementPropertiesProto>());
    auto& log = (*world.MutableState().mutable_contributions())[id];
    log.set_settlement_id(id);
    constexpr const char* kGifts[] = {Known::Cards.Monument, "watchtower-card", ""};
    int64_t cards = 0;
    for (const auto& [person, account] : InOrder(world.State().accounts())) {
        if (!account->has_habits()) continue;
        auto& score = *town.add_contributions_per_player();
        score.set_player_id(person);
        score.set_resource_contributed(++cards * kPiecesPerCard);
        for (int64_t i = 0; i < cards; ++i) {
            auto& entry = *log.add_contributions();
            entry.set_player_id(person);
            entry.set_card_id(kGifts[log.contributions_size() % std::size(kGifts)]);
            entry.set_count(1);
            entry.set_vp(2);
            entry.set_resources(kPiecesPerCard);
        }
    }
    constexpr int64_t kPause = 7 * 3600;
    for (int i = 0; i < log.contributions_size(); ++i)
        log.mutable_contributions(i)->set_timestamp(world.Seconds() -
                                                    kPause * (log.contributions_size() - i));
    for (int i = town.contributions_per_player_size(); i-- && town.city_council_player_ids_size() < 3;)
        town.add_city_council_player_ids(town.contributions_per_player(i).player_id());
}

// Settlements of a neighbourhood know each other: roads lead from one to the next.
void Connect(GameWorld& world, const std::vector<std::string>& settlements) {
    auto& objects = *world.MutableState().mutable_map_objects();
    for (const std::string& from : settlements)
        for (const std::string& to : settlements) {
            if (from == to) continue;
            const Point &a = objects.at(from).place(), &b = objects.at(to).place();
            const Rpc::StaticMapEntity& place = objects.at(to).object().static_object();
            auto& town =
                *objects.at(from).mutable_object()->mutable_static_object()->mutable_settlement_info();
            auto& entry = *town.add_nearby_settlements();
            entry.set_key(to);
            Rpc::NearbySettlementProto& neighbour = *entry.mutable_value();
            neighbour.set_settlement_id(to);
            neighbour.set_name(place.title());
            neighbour.set_image_url(place.image_url());
            neighbour.set_lat_degrees(b.lat_degrees());
            neighbour.set_lon_degrees(b.lon_degrees());
            neighbour.set_paces(int64_t(DistanceM({a.lon_degrees(), a.lat_degrees()}, b)));
        }
}

}  // namespace

bool IsSomewhere(const ViewPoint& view) { return view.latitudeDeg || view.longitudeDeg; }

double DistanceM(const ViewPoint& view, const Point& place) {
    constexpr double kMetresPerDegree = 111195;
    const double north = place.lat_degrees() - view.latitudeDeg;
    const double east = std::remainder(place.lon_degrees() - view.longitudeDeg, 360) *
                        std::cos(glm::radians(view.latitudeDeg));
    return kMetresPerDegree * std::hypot(north, east);
}

void Populate(GameWorld& world, const ViewPoint& view) {
    if (!IsSomewhere(view)) return;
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
        std::vector<std::string> founded;
        for (const Site& site : world.Rules().site()) {
            MapObject entry = Place(site, state.neighbourhoods(i), world.Seconds());
            const std::string id = entry.object().id() + "-" + std::to_string(i);
            if (objects.contains(id)) continue;
            FindSpot(world, state.neighbourhoods(i), entry);
            entry.mutable_object()->set_id(id);
            entry.set_changed(world.NextChange());
            if (entry.object().static_object().has_settlement_info()) {
                auto& place = *entry.mutable_object()->mutable_static_object();
                Found(world, id, *place.mutable_settlement_info());
                if (world.SeasonAfter().random_seed() > 1)  // the first season's points
                    place.mutable_settlement_info()->clear_faction_vp_amounts();
                founded.push_back(id);
            }
            objects[id] = std::move(entry);
        }
        Connect(world, founded);
    }
    AnnounceHarvests(world);
}

Inventory::TreasureMapProto& LeadTo(Player& player, const std::string& card, const MapObject& place) {
    const std::string& id = place.object().id();
    player.Change<Inventory::CardItemProto>(card).set_treasure_map_id(id);
    auto& map = player.Change<Inventory::TreasureMapProto>(id);
    map.set_card_uid(card);
    map.set_image_url(place.object().static_object().image_url());
    map.set_lat_degrees(place.place().lat_degrees());
    map.set_lon_degrees(place.place().lon_degrees());
    map.set_acquisition_time(player.World.Seconds());
    return map;
}

std::string GiveTreasure(Player& player) {
    constexpr int kPieces = 9;
    const MapObject* nearest = nullptr;
    double least = kNeighbourhoodM;
    for (const auto& [id, entry] : player.World.State().map_objects())
        if (const double distance = DistanceM(player.View, entry.place());
            distance < least && entry.object().static_object().has_settlement_info())
            least = distance, nearest = &entry;
    if (!nearest) return "";
    auto& map = LeadTo(player, player.GiveCard(Known::Cards.TreasureMap), *nearest);
    map.set_pieces_revealed(kPieces);
    for (int piece = 0; piece < kPieces; ++piece) (*map.mutable_indices())[piece] = true;
    return nearest->object().id();
}

}  // namespace Orvex::StandIns
