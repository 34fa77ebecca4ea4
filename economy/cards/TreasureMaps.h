#pragma once

#include "economy/cards/CardDeals.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"

namespace Engine {
class Device;
class StoredSettings;
}  // namespace Engine
namespace Sightframe {
class ARCapabilityChecker;
}
namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardView;
class GameMasterTemplateUpdate;
class HarvestApi;
struct Exhibit;

// The maps that the player holds: a picture of the place under pieces that come off one by one.
class TreasureMaps : public Service {
public:
    void Show(CardView& view, const Inventory::CardItemProto& item);
    void Tell(Exhibit& exhibit, const Inventory::CardItemProto& item) const;
    // A new one gets its place; one without covered pieces shows the way there.
    CardDeals::Done Open(const Inventory::CardItemProto& item);

    // One without covered pieces, not too old, leads to that place.
    bool LeadTo(const std::string& poiId) const;
    // The phone shows treasures where they lie, as far as it has told, and the player wants it to.
    bool CanBeHunted() const;

private:
    const Inventory::TreasureMapProto* MapOf(const Inventory::CardItemProto& item) const;
    int64_t SecondsLeft(const Inventory::TreasureMapProto& map) const;

    Inject<BuildingMappings> _buildings;
    Inject<CardApi> _cardApi;
    Inject<Deals> _deals;
    Inject<Engine::Device> _device;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvestApi;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<Engine::StoredSettings> _settings;
    Inject<Sightframe::ARCapabilityChecker> _phone;
};

}  // namespace Orvex
