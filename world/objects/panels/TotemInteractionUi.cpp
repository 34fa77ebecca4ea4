/*
 * Offers to let the totem enter or harvest a place for tokens. OnOpen stores the entity, on which
 * the other methods rely, and Refresh derives the wording and the price from its kind, its
 * discovery and the grace period. Use opens the shop if tokens are short; otherwise it gains
 * access to a settlement where needed, leaves, and passes the entity to the totem controller. A
 * resource center skips the access step.
 */
#include "world/objects/panels/TotemInteractionUi.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/WorldSignals.h"
#include "world/objects/MapObjects.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<TotemInteractionUi> kRow{kTotemInteraction,
                                              {.behind = Behind::Screen, .hud = HudState::TotemInteraction}};

// What the totem may do, in words.
struct TotemInteractionUi::Deed {
    const char *title, *button;
};

auto TotemInteractionUi::GetDeed() const -> const Deed& {
    static constexpr char kExplore[] = "Explore", kEnter[] = "Enter";
    static constexpr Deed kDiscoverSettlement{"<b>Discover settlement</b>", kExplore},
        kDiscoverCenter{"<b>Discover resource center</b>", kExplore},
        kEnterSettlement{"<b>Enter settlement</b>", kEnter}, kEnterHometown{"<b>Enter hometown</b>", kEnter},
        kHarvest{"<b>Harvest resources</b>", "Harvest"};
    // Without a static object it is a player settlement, which needs no discovery: it is either
    // the hometown or another settlement to enter.
    if (!_entity->has_static_object())
        return _entity->has_personal_settlement() ? kEnterHometown : kEnterSettlement;
    const bool known = _mapObjects->HasPlayerDiscoveredPoi(*_entity);
    if (_entity->static_object().has_resource_center_info()) return known ? kHarvest : kDiscoverCenter;
    return known ? kEnterSettlement : kDiscoverSettlement;
}

void TotemInteractionUi::OnCreate() {
    PoiPanel::OnCreate();
    OnTap(_useButton, &TotemInteractionUi::Use);
}

void TotemInteractionUi::OnOpen(const MapEntity& entity) {
    if (!entity) return GoBack();
    _entity = entity;
    if (_entity->has_static_object()) ShowPlace(_entity->static_object());
    _totems->RecordTap(*_entity);
    // The hand points at the use button until Use goes ahead with enough tokens.
    if (_totems->IsFirstVisitDue()) _hand = _modules->Hand(_useButton->Host());
    Update();
}

int TotemInteractionUi::Cost() const {
    // Reading an unset protobuf submessage gives its default, so an entity without a static object
    // is priced as a settlement.
    const bool isCenter = _entity->static_object().has_resource_center_info();
    // Within the grace period the place is free. The flag is true for settlements and false for
    // resource centers.
    if (_totems->InsideGracePeriod(_entity->id(), !isCenter)) return 0;
    return isCenter ? _gmt->TotemResourceCenterCost() : _gmt->TotemSettlementAccessCost();
}
bool TotemInteractionUi::HasEnough() const { return _inventory->Balances().totem() >= Cost(); }

void TotemInteractionUi::Refresh() {
    _description->SetTextKey(GetDeed().title);
    // The label follows the same test as Use, so "Get tokens" appears exactly when a tap would
    // open the shop.
    _useButton->SetTextKey(HasEnough() ? GetDeed().button : "Get tokens");
    const bool isCenter = _entity->static_object().has_resource_center_info();
    ShowCost(Cost(), HasEnough(),
             isCenter ? "Your totem can harvest here for you. That costs <tag>{0}<off> tokens."
                      : "Your totem can open this settlement for you. That costs <tag>{0}<off> tokens.");
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    _paying->SetText(Cost() < 1 ? "" : texts.Format("<b>PAYING {0} <sprite name=\"totem\"> ...</b>", Cost()));
}

Task<> TotemInteractionUi::Use() {
    if (!HasEnough()) {
        // The panel doesn't leave here; OnReturn refreshes the price and the button when the
        // player comes back.
        Open(kIapShop, {"general:minigames"});
        co_return;
    }
    _hand.End();
    // A resource center asks the server itself, when it is played with.
    const bool isCenter = _entity->static_object().has_resource_center_info();
    // If access is refused the panel stays open, with the failure told by Ask.
    if (!isCenter && !co_await AccessSettlement()) co_return;
    Leave();
    _totems->Enter(*_entity);
}

Task<bool> TotemInteractionUi::AccessSettlement() {
    // Player settlements and places already discovered are only accessed; an undiscovered static
    // place has to be uncovered first, with another request.
    if (!_entity->has_static_object() || _mapObjects->HasPlayerDiscoveredPoi(*_entity)) {
        const bool isOpen = co_await Ask([this] {
            const auto reply = _totems->AccessSettlement(_entity->id());
            // Ask may send more than once, so the following of a reply is set up inside the
            // callback, for each try.
            _deals->Follow(reply);
            return reply;
        });
        co_return isOpen;
    }
    // Declared outside the callback so that it outlives Ask; after a repeated send it holds the
    // task of the latest reply.
    Task<> reading;
    const bool uncovered = co_await Ask([this, &reading] {
        const auto reply = _harvestApi->UncoverPoi(_entity->id(), true);
        reading = _deals->Follow(reply);
        return reply;
    });
    // A refusal may mean that the entity is out of date, so it is requested again by its id.
    if (!uncovered) _pingApi->GetMapObjectById(_entity->id(), _entity);
    co_await reading;
    // Discovery decides, not the reply: after a refusal the totem can still go in if the place
    // counts as discovered by now. The follow-up is awaited first so that this check comes after
    // it.
    co_return _mapObjects->HasPlayerDiscoveredPoi(*_entity);
}

}  // namespace Orvex
