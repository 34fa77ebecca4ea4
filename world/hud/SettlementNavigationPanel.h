#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UrlImageLoader.h"
#include "world/objects/NearbyMapObject.h"

namespace Orvex {

class InventoryManager;
class MapObjects;

// One settlement: where it is, and the ways there.
class SettlementNavigationListing : public Component {
public:
    void Show(const NearbyMapObject& settlement, bool canSendTotem);
    // "1.23km"
    static std::string DistanceText(double metres);
    // Without markup; the coordinates where there is no address that can be read.
    static std::string AddressText(std::string_view address, const LatLng& place);

    Slot<Button> gotoButton{this, "gotoButton"}, totemButton{this, "totemButton"};

private:
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Slot<Label> _title{this, "title"}, _address{this, "address"}, _distance{this, "distance"};
    Slot<Picture> _fabledHarvest{this, "fabledHarvest"};
};

// The settlements around the player, the nearest first.
class SettlementNavigationPanel : public Screen {
public:
    void OnCreate() override;

private:
    static constexpr size_t kMost = 10;

    void RefreshItems();

    Slot<ListSection> _listings{this, "listings"};
    Slot<Label> _none{this, "none"};
    Slot<Button> _backButton{this, "backButton"};
    Inject<InventoryManager> _inventory;
    Inject<MapObjects> _mapObjects;
    std::vector<NearbyMapObject> _settlements;
};

}  // namespace Orvex
