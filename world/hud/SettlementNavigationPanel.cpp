#include "world/hud/SettlementNavigationPanel.h"

#include "engine/device/Device.h"
#include "engine/text/Format.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/data/ProtoUtils.h"
#include "services/inventory/InventoryManager.h"
#include "world/objects/MapObjects.h"
#include "world/objects/panels/PoiDescriptionUi.h"

namespace Orvex {

static const ShownBy<SettlementNavigationPanel> kSettlementNavigation{"SettlementNavigation"};

std::string SettlementNavigationListing::DistanceText(double metres) {
    return Format("{0:0.##}km", std::nearbyint(metres / 10) / 100);
}
std::string SettlementNavigationListing::AddressText(std::string_view address, const LatLng& place) {
    const std::string text = ToLower(address).starts_with("http") ? "" : PoiDescriptionUi::Filter(address);
    return text.empty() ? Format("({0}, {1})", place.Latitude, place.Longitude) : text;
}

void SettlementNavigationListing::Show(const NearbyMapObject& settlement, bool canSendTotem) {
    const auto& place = settlement.MapEntity->static_object();
    _title->SetText(settlement.Title());
    const std::string address = AddressText(place.address(), settlement.LatLng);
    _address->SetText(address);
    _address->Show(address != settlement.Title());
    _distance->SetText(DistanceText(settlement.Distance));
    _fabledHarvest->Show(settlement.IsFabledHarvest);
    const bool hasPhoto = place.image_url().starts_with("http");
    _photo->Show(hasPhoto);
    if (hasPhoto) _photo->LoadImage(place.image_url());
    totemButton->Show(canSendTotem);
}

void SettlementNavigationPanel::OnCreate() {
    OnTap(_backButton, &SettlementNavigationPanel::GoBack);
    RefreshItems();
}

void SettlementNavigationPanel::RefreshItems() {
    _settlements = _mapObjects->QueryNearbySettlements();
    if (_settlements.size() > kMost) _settlements.resize(kMost, _settlements.front());
    _none->Show(_settlements.empty());
    _listings->Show<SettlementNavigationListing>(
        _settlements.size(), [this](SettlementNavigationListing& listing, size_t index) {
            const NearbyMapObject& settlement = _settlements[index];
            listing.Show(settlement, _inventory->CanShowTotem());
            listing.gotoButton->Clicked.Clear();
            listing.gotoButton->Clicked.Add(*this, [this, at = settlement.LatLng] {
                ProtoUtils::OpenNavigationToLatLng(Scope().Get<Device>(), at.Latitude, at.Longitude);
            });
            listing.totemButton->Clicked.Clear();
            listing.totemButton->Clicked.Add(*this, [this, entity = settlement.MapEntity] {
                GoBack();
                Fire(OpenScreenSignal{.Screen = "PoiInteractionUi", .With = entity});
            });
        });
}

}  // namespace Orvex
