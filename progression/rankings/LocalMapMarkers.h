#pragma once

#include <map>

#include "avatar/CustomUiAvatar.h"
#include "progression/rankings/StrategyMapPin.h"

namespace Orvex {

class FabledHarvests;
class GameMasterTemplateUpdate;
class InventoryManager;
class LocalMap;
class Map;
class PlayerApi;
class PlayerInventoryUpdate;
class RegionMapApi;

// The pins of the strategy map, the player and the totem. It asks for what is around the middle, further and
// further away; what was ever found shows at once.
class LocalMapMarkers : public Component {
public:
    void Follow(LocalMap& map);
    // The one that a finger means, if any.
    const StrategyMapPin::Settings* PinAt(glm::vec2 point) const;
    const StrategyMapPin::Settings* Find(const std::string& id) const;
    void Pick(const std::string& id);
    void SetFilter(PinFilter filter) { _filter = filter, _changed = true; }
    // Of that kind; null when none is known.
    const StrategyMapPin::Settings* Nearest(StrategyMapPin::EntityTypes kind, const LatLng& place) const;
    // The search around the middle has come to its end.
    bool HasSearched() const { return _hasSearched; }

    HandlerList<bool> Loading;

    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    struct Pin {
        StrategyMapPin::Settings settings;
        Ref<StrategyMapPin> view;
    };
    void AddPins();
    void Add(StrategyMapPin::Settings settings);
    bool IsShown(const StrategyMapPin::Settings& pin) const;
    void Place();
    Task<> Search();

    Slot<CustomUiAvatar> _playerMarker{this, "playerMarker"};
    Slot<Element> _totemMarker{this, "totemMarker"};
    Inject<FabledHarvests> _fabledHarvests;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RegionMapApi> _regions;
    Inject<Map> _world;
    Ref<LocalMap> _map;
    std::map<std::string, Pin> _pins;
    std::string _picked;
    LatLng _searched;
    bool _hasSearched = false;
    Task<> _search;
    PinFilter _filter = PinFilter::All;
    bool _changed = false;
};

}  // namespace Orvex
