/*
 * Lists the nearest settlements from the cached strategy map, with ways to look at, navigate to or
 * interact with them. Load shows the cache, asks the server and shows the cache again.
 * RefreshItems filters, measures, sorts and cuts the list, then starts ProcessSettlements, which
 * fills in one entry after the other through Describe and redraws as it goes. They share
 * _settlements, so Describe looks its entry up again by id after waiting. GuideToTotem runs at the
 * end of that and on scrolling.
 */
#include "world/hud/SettlementNavigationPanel.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ReturnToMap.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/device/Device.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/PingApi.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/data/ProtoUtils.h"
#include "services/RegionMapApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/hud/HudSignals.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapObjects.h"
#include "world/objects/panels/PoiDescriptionUi.h"
#include "world/scene/Map.h"

namespace Orvex {

static const ShownBy<SettlementNavigationPanel> kRow{kSettlementNavigation,
                                                     {.title = "Settlements nearby", .icon = "townHall"}};

std::string SettlementNavigationListing::DistanceText(double metres) {
    // Rounded to ten metres: 1234 becomes 123 and then 1.23, while 1200 gives 1.2km without a
    // trailing zero.
    return Format("{0:0.##}km", std::nearbyint(metres / 10) / 100);
}
std::string SettlementNavigationListing::AddressText(std::string_view address, const LatLng& place) {
    // A web address counts as no address, and so does one of which the filter leaves nothing.
    const std::string text = UI::IsWebAddress(address) ? "" : PoiDescriptionUi::Filter(address);
    return text.empty() ? Format("({0}, {1})", place.Latitude, place.Longitude) : text;
}

void SettlementNavigationListing::Show(const NearbyMapObject& settlement, bool isOnMap, bool canSendTotem) {
    const auto& place = settlement.MapEntity->static_object();
    _title->SetText(settlement.Title());
    const std::string address = AddressText(place.address(), settlement.LatLng);
    _address->SetText(address);
    // Hidden where it would only repeat the title.
    _address->Show(address != settlement.Title());
    _distance->SetText(DistanceText(settlement.Distance));
    _fabledHarvest->Show(settlement.IsFabledHarvest);
    _photo->ShowImage(place.image_url());
    mainButton->Show(isOnMap);
    totemButton->Show(canSendTotem);
}

void SettlementNavigationPanel::OnCreate() {
    OnTap(_backButton, &SettlementNavigationPanel::GoBack);
    _mapButton->FireGoBack = true;
    for (Toggle* toggle : {_allToggle.Get(), _fabledToggle.Get()})
        toggle->Changed.Add(*this, [this](bool on) {
            // When a switch changes both toggles, only the one that goes on refreshes.
            if (on) RefreshItems();
        });
    _scroll->Changed.Add(*this, &SettlementNavigationPanel::GuideToTotem);
    _filters->Show(_gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST));
    _empty->Hide();
}

void SettlementNavigationPanel::OnOpen(const bool& onlyFabled) {
    // Without notice, since Changed would refresh the list before Load does.
    _allToggle->SetOnWithoutNotify(!onlyFabled);
    _fabledToggle->SetOnWithoutNotify(onlyFabled);
    Load();
}

// What is known shows at once.
Task<> SettlementNavigationPanel::Load() {
    const int radius = _gameMaster->StrategyMapProperties().max_zoom_show_settlements_meters();
    const LatLng here = Scope().Get<Map>().LatestPlayerLatLng();
    Coordinates::Point middle;
    middle.set_lat_degrees(here.Latitude);
    middle.set_lon_degrees(here.Longitude);
    // An empty cache is not shown yet, as that would claim that there are no settlements before
    // the server was asked.
    if (!_regions->CachedStrategyMap().Settlements.empty()) RefreshItems();
    const auto ask = [&] { return _regions->GetStrategyMapObjects(middle, radius); };
    co_await UntilAnswered(*this, ask);
    RefreshItems();
}

void SettlementNavigationPanel::RefreshItems() {
    const auto& known = _regions->CachedStrategyMap().Settlements;
    _searching->Hide();
    _settlements.clear();
    for (const auto& [id, told] : known) {
        const auto settlement = _fabledHarvests->Renew(told);
        if (_fabledToggle->IsOn() && !settlement->map_data().has_fabled_harvest()) continue;
        // Measured before the sort below, which goes by Distance.
        _mapObjects->Measure(_settlements.emplace_back(*settlement));
    }
    std::ranges::sort(_settlements, {}, &NearbyMapObject::Distance);
    // Cut after sorting, so the farthest go: of 14, the nearest 10 stay.
    if (_settlements.size() > kMost) _settlements.erase(_settlements.begin() + kMost, _settlements.end());
    _empty->Show(_settlements.empty());
    const double reach = _gameMaster->StrategyMapProperties().max_zoom_show_settlements_meters();
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    // An empty cache means none in the radius, where 5000 reads as 5 km; otherwise an empty list
    // comes from the Fabled Harvest filter.
    _none->SetText(known.empty() ? texts.Format("No settlements within {0} km.", reach / 1000)
                                 : texts.Text("No Fabled Harvest near here right now."));
    ShowListings();
    // The old run goes through the ids of a list that is gone, and Describe relies on its id being
    // listed when it starts.
    _processing.Stop();
    _processing = ProcessSettlements();
}

Task<> SettlementNavigationPanel::ProcessSettlements() {
    std::vector<std::string> ids;
    // Ids are copied, since Describe waits and replaces entries while this runs.
    for (const NearbyMapObject& settlement : _settlements) ids.push_back(settlement.MapEntity->id());
    for (const std::string& id : ids) co_await Describe(id);
    GuideToTotem();
}

// The strategy map knows only names: the rest is on the map, or the server tells it.
Task<> SettlementNavigationPanel::Describe(std::string id) {
    // Searched anew on each call, because an iterator kept over the wait could point into a
    // rebuilt list.
    const auto listed = [&] {
        return std::ranges::find(
            _settlements, id, [](const NearbyMapObject& settlement) { return settlement.MapEntity->id(); });
    };
    // Filled in as a copy, so that other holders of the listed entity don't see it change.
    auto entity = std::make_shared<Rpc::Entity>(*listed()->MapEntity);
    const MapEntity onMap = _mapObjects->GetMapEntity(id);
    if (onMap && onMap->has_static_object()) {
        *entity = *onMap;
    } else {
        const auto reply = co_await _pingApi->GetMapObjectById(id);
        if (!reply.Success()) co_return;
        *entity->mutable_static_object() = reply->static_map_entity();
    }
    const auto& strategy = _regions->CachedStrategyMap().Settlements;
    // A picture from the strategy map wins over the one just found, and an empty one leaves that
    // in place.
    if (const auto known = strategy.find(id);
        known != strategy.end() && !known->second->map_data().image_url().empty())
        entity->mutable_static_object()->set_image_url(known->second->map_data().image_url());
    if (listed() == _settlements.end()) co_return;  // the list shows others by now
    listed()->MapEntity = std::move(entity);
    ShowListings();
}

void SettlementNavigationPanel::ShowListings() {
    _listings->Show<SettlementNavigationListing>(
        _settlements.size(), [this](SettlementNavigationListing& listing, size_t index) {
            const NearbyMapObject& settlement = _settlements[index];
            const MapEntity& entity = settlement.MapEntity;
            // Off the map, the button still shows if the season status screen can open, which
            // LookAt falls back to.
            const bool canLook = _mapObjects->Find(entity->id()) || CanOpen(*this, kSeasonStatus);
            listing.Show(settlement, canLook, _inventoryManager->CanShowTotem());
            const auto tapped = [this](Slot<Button>& button, auto action) {
                // A listing shown before may still have the handlers of its earlier settlement.
                button->Clicked.Clear();
                button->Clicked.Add(*this, std::move(action));
            };
            // The handlers hold copies of id, place and entity, as the references point into
            // _settlements, which changes.
            tapped(listing.mainButton, [this, id = entity->id()] { LookAt(id); });
            tapped(listing.gotoButton, [this, at = settlement.LatLng] {
                ProtoUtils::OpenNavigationToLatLng(Scope().Get<Device>(), at.Latitude, at.Longitude);
            });
            tapped(listing.totemButton, [this, entity] {
                // A tap counts for the tutorial only while the hint is up.
                if (_hint.Running())
                    for (const char* step : kWayToSettlementKnown) _quests->CompleteTutorialStep(step);
                ReturnToMap(*this);
                Open(kPoiInteraction, entity);
            });
        });
}

void SettlementNavigationPanel::LookAt(const std::string& id) {
    const bool wasOnRegionMap = Scope().Get<ScreenHistoryManager>().BringToFront(kSeasonStatus);
    Node* place = _mapObjects->Find(id);
    // If the season status screen could be brought to the front, it is used even when the place is
    // on the map.
    if (wasOnRegionMap || !place) return Open(kSeasonStatus, id);  // the map around the player ends near them
    ReturnToMap(*this);
    Scope().Get<CameraFocus>().ShowWhere(*place);
}

// --- The first time

bool SettlementNavigationPanel::WantsTotemHint() const {
    const auto done = [this](const char* step) { return _inventoryManager->IsTutorialStepCompleted(step); };
    // One finished step of kWayToSettlementKnown is enough to rule the hint out.
    return _inventoryManager->CanShowTotem() && _quests->Version() == MainQuestVersion::V3 &&
           _gameMaster->IsFeatureEnabled("NEAREST_SETTLEMENT_FEATURE") &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS) &&
           done("STRATEGY_MAP_INTRO_FINISH") && done("STRATEGY_FIND_COMMUNITY_SETTLEMENT_INITIAL_SCREEN") &&
           std::ranges::none_of(kWayToSettlementKnown, done);
}

// As long as the first settlement is in sight.
void SettlementNavigationPanel::GuideToTotem() {
    constexpr float kAtTop = 0.93f;
    // Scrolling down stops the hint, and scrolling back to the top can start it again while its
    // steps are not done.
    if (_scroll->NormalizedPosition().y < kAtTop) return _hint.Stop();
    if (_hint.Running() || _settlements.empty() || !WantsTotemHint()) return;
    for (Node* child : _listings->Host().Children())
        if (auto* first = child->Get<SettlementNavigationListing>()) {
            // Only the first listing gets the hint, which is the nearest settlement.
            _hint = _modules->Click(*first->totemButton);
            return;
        }
}

}  // namespace Orvex
