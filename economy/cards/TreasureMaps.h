#pragma once

#include "economy/cards/CardDeals.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"

namespace Engine {
class Device;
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

private:
    const Inventory::TreasureMapProto* MapOf(const Inventory::CardItemProto& item) const;

    Inject<BuildingMappings> _buildings;
    Inject<CardApi> _cardApi;
    Inject<Deals> _deals;
    Inject<Engine::Device> _device;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvestApi;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
