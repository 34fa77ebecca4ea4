/*
 * Puts the player, the totem and pins for settlements and resource centres onto a LocalMap. Follow
 * ties it to the map, whose moves mark a change and, far enough from the last search, start a new
 * one. Search asks the server in widening steps, and AddPins takes what the cache then holds into
 * _pins. Place, at most once a frame, creates views for pins in sight and destroys the others, so
 * a pin's settings outlive its view. The lookups work on those same pins.
 */
#include "progression/rankings/LocalMapMarkers.h"

#include "progression/rankings/LocalMap.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/RegionMapApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapEntity.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/scene/Map.h"

namespace Orvex {

using Kind = StrategyMapPin::EntityTypes;

// Zero or less counts as not set in the game's settings.
static float Or(int metres, float usual) { return metres > 0 ? float(metres) : usual; }

void LocalMapMarkers::OnCreate() {
    On<PlayerPositionUpdated>([this] { _changed = true; });
    // What is cached from before can show without waiting for a search.
    AddPins();
}

// The figure has left while the map was hidden.
void LocalMapMarkers::OnEnable() {
    _playerMarker->SetAvatar(_inventoryManager->Avatar(), _playerApi->PlayerFaction());
}

void LocalMapMarkers::Follow(LocalMap& map) {
    _map = map;
    map.Moved.Add(*this, [this] {
        _changed = true;
        const float away = Map::GetDistanceInMeters(_map->Middle(), _searched);
        // Half the range within which settlements show. With the usual 2000 metres, a new search
        // begins once the middle is more than 1000 metres from the last one.
        const float reach =
            Or(_gameMaster->StrategyMapProperties().max_zoom_show_settlements_meters(), 2000) / 2;
        if (away <= reach) return;
        // The old search would go on asking around a place that has been left, so it ends first.
        _search.Stop();
        _search = Search();
    });
}

// --- What there is

void LocalMapMarkers::Add(StrategyMapPin::Settings settings) {
    // Copied beforehand, since the settings are moved away in the same call that needs the id.
    std::string id = settings.Id;
    // An id that is already there keeps its pin and view, which is why AddPins can run after each
    // answer.
    _pins.try_emplace(std::move(id), Pin{std::move(settings)});
}

void LocalMapMarkers::AddPins() {
    std::set<std::string, std::less<>> visited;
    for (const auto& place : _inventory->Held().All<Inventory::HarvestedPoiProto>())
        visited.insert(place.id());
    // Both must agree: the feature flag and what is available to this player's client.
    const auto isOpen = [this](FeatureFlags flag, ClientFeatureFlags feature) {
        return _gameMaster->IsFeatureEnabled(flag) && _inventoryManager->IsClientFeatureAvailable(feature);
    };
    using enum ClientFeatureFlags;
    const bool hasTowns = isOpen(FeatureFlags::STRATEGY_MAP_SETTLEMENTS, MAP_VIEW_SETTLEMENTS),
               hasCentres = isOpen(FeatureFlags::STRATEGY_MAP_RESOURCE_CENTERS, MAP_VIEW_RESOURCE_CENTERS);
    const StrategyMapCache& known = _regions->CachedStrategyMap();
    for (const auto& [id, town] : known.Settlements)
        if (hasTowns)
            Add({id,
                 town->map_data().name(),
                 Kind::Settlement,
                 {town->map_data().lat_degrees(), town->map_data().lon_degrees()},
                 visited.contains(id),
                 _fabledHarvests->Renew(town)});
    for (const auto& [id, centre] : known.ResourceCenters)
        if (hasCentres)
            Add({id, centre->name(), Kind::ResourceCenter, PlaceOf(centre->location()), visited.contains(id),
                 nullptr, centre});
    // The player's own settlements come from the inventory, not from the cache, and need neither
    // flag. Each has a fixed id, so there is at most one pin of each.
    if (_inventoryManager->HasSoloSettlement()) {
        const auto& own = _inventoryManager->SoloSettlement();
        Add({kSoloSettlement, "", Kind::SoloSettlement, {own.lat_degrees(), own.lon_degrees()}});
    }
    if (_inventoryManager->HasPersonalSettlement()) {
        const auto& own = _inventory->Held().Get<Rpc::PersonalSettlementProto>();
        Add({kPersonalSettlement, "", Kind::PersonalSettlement, {own.lat_degrees(), own.lon_degrees()}});
    }
    _changed = true;
}

// In whole cells, so that nothing is told twice.
Task<> LocalMapMarkers::Search() {
    // Sixteenths of the whole range, the nearest first. With 2000 metres the requests reach 125,
    // 400, 800, 1600 and 2000.
    static constexpr float kSteps[] = {1, 3.2f, 6.4f, 12.8f, 16};
    const float most = Or(_gameMaster->StrategyMapProperties().max_zoom_show_settlements_meters(), 2000);
    // Set before the first wait, so that moves during the search are measured from its own middle.
    _searched = _map->Middle();
    Coordinates::Point middle;
    middle.set_lat_degrees(_searched.Latitude);
    middle.set_lon_degrees(_searched.Longitude);
    Loading.Run(true);
    for (const float step : kSteps) {
        const auto ask = [&] { return _regions->GetStrategyMapObjects(middle, int(most / 16 * step)); };
        const auto found = co_await UntilAnswered(*this, ask);
        AddPins();
        // After the first answer there is something to see, so the wider steps go on without the
        // sign of loading.
        Loading.Run(false);
        // After a failure the wider steps are left out, but the search still counts as done.
        if (!found.Success()) break;
    }
    _hasSearched = true;
}

// --- Where it shows

bool LocalMapMarkers::IsShown(const StrategyMapPin::Settings& pin) const {
    const auto& rules = _gameMaster->StrategyMapProperties();
    // Compared with the metres that the window shows from bottom to top. The player's own
    // settlements have no limit, only the filter.
    const float most =
        pin.EntityType == Kind::ResourceCenter ? Or(rules.max_zoom_show_resource_centers_meters(), 1200)
        : pin.EntityType == Kind::Settlement   ? Or(rules.max_zoom_show_settlements_meters(), 2000)
                                               : std::numeric_limits<float>::max();
    return _map->Distance() < most && StrategyMapPin::Passes(pin, _filter);
}

void LocalMapMarkers::OnLateUpdate() {
    // Without a map the change stays marked, so the first frame after Follow places everything.
    if (_map && std::exchange(_changed, false)) Place();
}

void LocalMapMarkers::Place() {
    const auto put = [](Element& marker, const std::optional<glm::vec2>& at) {
        marker.Show(at.has_value());
        if (at) marker.Transform().SetAnchoredPosition(*at);
    };
    // From far away the player would cover what is near them.
    const float small = glm::smoothstep(LocalMap::kNearest, 3 * LocalMap::kNearest, _map->Distance());
    _playerMarker->Host().SetLocalScale(glm::vec3(glm::mix(1.f, 0.5f, small)));
    put(*_playerMarker, _map->PlaceOf(_world->LatestPlayerLatLng()));
    // Having no place hides the marker, just as being out of sight does.
    put(*_totemMarker,
        _inventoryManager->CanShowTotem() ? _map->PlaceOf(_world->LatestTotemLatLng()) : std::nullopt);
    for (auto& [id, pin] : _pins) {
        const auto at = IsShown(pin.settings) ? _map->PlaceOf(pin.settings.Location) : std::nullopt;
        if (!at) {
            // Only pins in sight have a view. The settings stay, so it can be built again when the
            // map comes back.
            if (pin.view) pin.view->Host().Destroy();
            pin.view = nullptr;
            continue;
        }
        if (!pin.view) {
            pin.view = Host().Create<StrategyMapPin>();
            pin.view->Host().SetSiblingIndex(0);
            pin.view->Show(pin.settings);
            // A new view knows nothing of an earlier Pick, so it is told here.
            if (id == _picked) pin.view->SetPicked(true);
        }
        pin.view->Host().AsRect()->SetAnchoredPosition(*at);
    }
}

const StrategyMapPin::Settings* LocalMapMarkers::PinAt(glm::vec2 point) const {
    // How far off a tap may be, in the element's units from its middle, as LocalMap::Tapped gives
    // them. The nearest view within it wins; null if there is none.
    float nearest = 160;
    const StrategyMapPin::Settings* found = nullptr;
    for (const auto& [id, pin] : _pins) {
        if (!pin.view) continue;
        const float away = glm::distance(pin.view->Host().AsRect()->AnchoredPosition(), point);
        if (away < nearest) nearest = away, found = &pin.settings;
    }
    return found;
}

const StrategyMapPin::Settings* LocalMapMarkers::Find(const std::string& id) const {
    // Finds pins without a view too; null for an unknown id.
    const auto found = _pins.find(id);
    return found == _pins.end() ? nullptr : &found->second.settings;
}

const StrategyMapPin::Settings* LocalMapMarkers::Nearest(Kind kind, const LatLng& place) const {
    const StrategyMapPin::Settings* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    // Goes through all pins, also those out of sight or filtered out. Null if there is none of
    // this kind.
    for (const auto& [id, pin] : _pins) {
        const float away = Map::GetDistanceInMeters(pin.settings.Location, place);
        if (pin.settings.EntityType == kind && away < least) least = away, nearest = &pin.settings;
    }
    return nearest;
}

void LocalMapMarkers::Pick(const std::string& id) {
    const std::string before = std::exchange(_picked, id);
    // One pass takes the mark off the old pin and puts it on the new one. Picking the same again
    // does nothing, and ids without a pin are passed over. A pin without a view gets its mark in
    // Place.
    for (const std::string& changed : {before, id})
        if (const auto pin = _pins.find(changed); pin != _pins.end() && pin->second.view && before != id)
            pin->second.view->SetPicked(changed == id);
}

}  // namespace Orvex
