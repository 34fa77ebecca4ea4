/*
 * Fills the panel that opens for a pin on the strategy map and turns its buttons into deeds.
 * SetPoiInfo keeps a copy of the pin, Look gathers the facts about the player, the totem, the
 * tokens and the costs, and PinOffer::For makes an offer from them, which the Show methods write
 * out. No deed is carried out here: a tap runs Asked, and whoever listens acts on it. Refresh
 * takes the same path again for the kept pin, so the offer follows a timer that ended or a shop
 * that closed.
 */
#include "progression/rankings/MapToolpinOverlay.h"

#include "economy/EconomySignals.h"
#include "engine/ui/Tweens.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/RegionMapApi.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/hud/SettlementNavigationPanel.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/totems/TotemPieceController.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/Map.h"

namespace Orvex {

using Kind = StrategyMapPin::EntityTypes;
using Way = PinOffer::Totem;

static constexpr const char* kSettlement = "6767F5CDA48EFDFADBB9F7BFBAD56EBB";  // the word has two keys

// What the totem's button says, and what it does.
struct TotemWay {
    const char *text, *hint;
    MapToolpinOverlay::Deed deed;
};
// Indexed by the number of a PinOffer::Totem value, so the rows must stay in the order of that
// enum, and a new value there needs its row here. The first row belongs to None, whose button is
// hidden.
static constexpr TotemWay kWays[] = {
    {"", "", MapToolpinOverlay::Deed::Close},
    {"Look through the totem", "Your totem stands near it.", MapToolpinOverlay::Deed::SendTotem},
    {"Discover it", "Your totem stands near it and can lift the fog.", MapToolpinOverlay::Deed::Discover},
    {"Send the totem", "Your totem goes there, and you look through its eyes.",
     MapToolpinOverlay::Deed::SendTotem},
    {"Get tokens", "Your totem needs more tokens to act there.", MapToolpinOverlay::Deed::GetTokens},
    {"Get tokens", "Your totem needs more tokens to go there.", MapToolpinOverlay::Deed::GetTokens}};

void MapToolpinOverlay::OnCreate() {
    const auto ask = [this](Slot<Button>& button, auto deed) {
        // The deed is worked out at the tap, not here, so one button can mean different things as
        // _offer changes.
        button->Clicked.Add(*this, [this, deed] { Asked.Run(deed()); });
    };
    ask(_closeButton, [] { return Deed::Close; });
    ask(_directionsButton, [] { return Deed::Navigate; });
    ask(_exploreButton, [this] { return _offer.openOwn ? Deed::OpenOwn : Deed::Explore; });
    ask(_totemButton, [this] { return kWays[size_t(_offer.totem)].deed; });
    for (auto* timer : {&_cooldown, &_harvest})
        (*timer)->OnTimerFinishedCountingDown.Add(*this, &MapToolpinOverlay::Refresh);
    // Tokens may have been bought in the meantime, which can change what the totem is able to do.
    On<IAPScreenClosedSignal>(&MapToolpinOverlay::Refresh);
    Host().SetActive(false);
}

PinOffer::Situation MapToolpinOverlay::Look() const {
    const auto& costs = _gameMaster->TotemProperties();
    // The same place in the two forms of coordinates that the distance checks below take.
    const GPSCoords place{_pin.Location.Latitude, _pin.Location.Longitude};
    const LatLng& player = _map->LatestPlayerLatLng();
    const auto* totem = _totems->MainTotemPieceController();
    const bool isTotemThere = totem && totem->TotemEntity().poi_id() == _pin.Id;
    const IPoiEnterable* nearby = Scope().Get<MapObjects>().FindEnterable(_pin.Id);
    // An object that is loaded near the player judges the reach by itself; without one the
    // distance between the two coordinates decides. Moving costs nothing when the totem already
    // stands at this pin. The fields are named in the order in which Situation declares them, as
    // the language demands.
    return {.isSettlement = _pin.EntityType == Kind::Settlement,
            .isDiscovered = _pin.Discovered,
            .opensAnywhere = _pin.EntityType == Kind::SoloSettlement &&
                             _gameMaster->IsFeatureEnabled("ACCESS_PERSONAL_SETTLEMENT_ANYWHERE"),
            .isInReach = nearby
                             ? nearby->InPlayerRange()
                             : _reach->InRange(place, GPSCoords{player.Latitude, player.Longitude}, 0, true),
            .isInTotemReach = Map::GetDistanceInMeters(_map->LatestTotemLatLng(), _pin.Location) <
                              _gameMaster->PlayerProperties().totem_affect_radius(),
            .hasTotem = _inventoryManager->CanShowTotem() && _totems->CanSwitchToTotemMode(),
            .tokens = Amount(_inventory->Balances(), Resource::TOTEM),
            .moveCost = isTotemThere ? 0 : costs.totem_currency_move_cost(),
            .accessCost = _pin.EntityType == Kind::Settlement ? costs.totem_currency_settlement_cost()
                                                              : costs.totem_currency_rc_cost()};
}

void MapToolpinOverlay::Refresh() {
    // A hidden panel stays hidden, since SetPoiInfo would open it.
    if (Host().Active()) SetPoiInfo(_pin);
}

void MapToolpinOverlay::SetPoiInfo(const StrategyMapPin::Settings& pin) {
    // Read before the panel is switched on below, or it would look as if it had been open all
    // along.
    const bool wasShown = Host().Active();
    // From Refresh, pin is _pin itself. Use _pin below wherever Discovered matters, because the
    // caller's settings may still have the older flag.
    _pin = pin;
    // The map may have been read before.
    _pin.Discovered |= _inventory->Held().Find<Inventory::HarvestedPoiProto>(pin.Id) != nullptr;
    Host().SetActive(true);
    // Look reads _pin, so this has to come after Discovered has been brought up to date.
    const PinOffer::Situation now = Look();
    _offer = PinOffer::For(now);
    const bool isCentre = pin.EntityType == Kind::ResourceCenter;
    if (pin.EntityType == Kind::PersonalSettlement)
        _name->SetTextKey("Golden");
    else if (pin.EntityType == Kind::SoloSettlement)
        _name->SetTextKey("Personal");
    else
        _name->SetText(pin.Name);
    // Comes after the name has been set, because a title known to the map replaces it.
    ShowPlace();
    _kind->SetTextKey(isCentre          ? "Resource center"
                      : _pin.Discovered ? kSettlement
                                        : "A settlement that you have not seen yet");
    _picture->SetIcon(StrategyMapPin::LookOf(_pin).icon);
    const float metres = Map::GetDistanceInMeters(_map->LatestPlayerLatLng(), pin.Location);
    _distance->SetText(SettlementNavigationListing::DistanceText(metres));
    const auto region = _regions->GetNearestToLatLng(pin.Location);
    const std::string& home = _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    _region->Show(region != nullptr);
    _region->SetTextKey(region && region->region_id() == home ? "Your region" : "Another region");
    ShowTimes();
    ShowOffer(now);
    // A refresh or a change to another pin ends here, so an open panel does not slide in again.
    if (wasShown) return;
    // The resting place is read first, then the panel is put 700 units away from it and glides
    // back in 0.3 seconds.
    const glm::vec2 there = _panel->Transform().AnchoredPosition();
    _panel->Transform().SetAnchoredPosition(there - glm::vec2(0, 700));
    MoveAnchored(*_panel, there, 0.3f).SetEase(Ease::OutCubic);
}

// The map around the player knows more of it, if it is there.
void MapToolpinOverlay::ShowPlace() {
    // The picture from the pin's own data is the fallback; an address from the map object wins if
    // it is not empty.
    std::string photo = _pin.SettlementData ? _pin.SettlementData->map_data().image_url() : "";
    const MapEntity place = Scope().Get<MapObjects>().GetMapEntity(_pin.Id);
    if (place && place->has_static_object()) {
        const auto& known = place->static_object();
        if (!known.title().empty()) _name->SetText(known.title());
        if (!known.image_url().empty()) photo = known.image_url();
    }
    // The icon stands in only when ShowImage reports that it has no photo to show.
    _picture->Show(!_photo->ShowImage(photo));
}

// When there is something to harvest.
void MapToolpinOverlay::ShowTimes() {
    const bool isKnownCentre = _pin.EntityType == Kind::ResourceCenter && _pin.Discovered;
    // Anything but a discovered resource center counts as no wait, which hides the timer.
    const int64_t wait = isKnownCentre ? _depleted->CooldownTimeRemaining(_pin.Id, true) : 0;
    _cooldown->Show(wait > 0);
    if (wait > 0) _cooldown->SetTimeRemaining(std::chrono::seconds(wait));

    const auto& rules = _gameMaster->FabledHarvestProperties().spawn_properties();
    const auto harvest =
        StrategyMapPin::HarvestAt(_pin, Utils::Epoch::CurrentLong(), rules.harvest_duration_s());
    // An until of 0 means that there is no harvest to tell of, and hides both the timer and the
    // difficulty.
    _harvest->Show(harvest.until > 0);
    _harvest->SetPrefix(harvest.state == StrategyMapPin::Harvest::Started ? "Fabled Harvest ends in"
                                                                          : "Fabled Harvest in");
    _difficulty->Show(harvest.until > 0);
    if (harvest.until == 0) return;
    // This timer takes the moment of the end, while the cooldown above takes the seconds that
    // remain.
    _harvest->SetTimerExpiration(harvest.until);
    std::string stars;
    // One star for each step, so a difficulty of 3 gives three sprites in a row.
    for (int i = 0; i < harvest.difficulty; ++i) stars += "<sprite name=\"star\">";
    _difficulty->SetText(stars);
}

void MapToolpinOverlay::ShowOffer(const PinOffer::Situation& now) {
    const bool hasWay = _offer.explore || _offer.openOwn;
    _exploreButton->Show(hasWay);
    _exploreButton->SetTextKey(_offer.openOwn ? "Open it" : "Explore");
    const TotemWay& way = kWays[size_t(_offer.totem)];
    _totemButton->Show(_offer.totem != Way::None);
    _totemButton->SetTextKey(way.text);
    // The totem's button stands out only when the player has no way in without it.
    _totemButton->SetStyle(hasWay ? "" : "primary");
    const bool goes = _offer.totem == Way::GoTo || _offer.totem == Way::Send;
    // Only moving or discovering has a price here. With a move cost of 5, a totem that has to
    // travel shows 5; one that already stands there has a moveCost of 0, and the label is hidden.
    const int cost = goes ? now.moveCost : _offer.totem == Way::Discover ? now.accessCost : 0;
    _cost->Show(cost > 0);
    _cost->SetText(std::to_string(cost));
    const bool isUsedUp = _pin.EntityType == Kind::ResourceCenter && _pin.Discovered &&
                          _depleted->ReachedMaxDailyHarvest(_pin.Id);
    // The first case that holds wins: a used up center is told even if the player could walk in,
    // and the totem's own hint comes last, when there is no direct way.
    _hint->SetTextKey(isUsedUp                    ? "You have harvested all you can here today."
                      : _offer.openOwn            ? "You can go in from anywhere."
                      : hasWay                    ? "You are close enough to go in."
                      : _offer.totem == Way::None ? "Walk there to go in."
                                                  : way.hint);
}

Button* MapToolpinOverlay::Offered() const {
    // With both ways open the totem's button is the one returned, not the one for exploring.
    return _offer.totem != Way::None          ? _totemButton.Get()
           : _offer.explore || _offer.openOwn ? _exploreButton.Get()
                                              : nullptr;
}

void MapToolpinOverlay::SetBusy(bool busy) {
    // Closing and directions stay usable during a request, so the panel may show another pin or be
    // gone when the answer comes.
    for (Button* button : {_exploreButton.Get(), _totemButton.Get()}) button->SetInteractable(!busy);
}

void MapToolpinOverlay::Hide() { Host().SetActive(false); }

}  // namespace Orvex
