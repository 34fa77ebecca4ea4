#include "world/objects/panels/TotemInteractionUi.h"

#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<TotemInteractionUi> kTotemInteraction{"TotemInteractionUi", ScreenEntry::Visible};

// What the totem may do, in words.
struct TotemInteractionUi::Deed {
    const char *title, *button;
};

auto TotemInteractionUi::GetDeed() const -> const Deed& {
    static constexpr char kExplore[] = "ABFC3A65538A6EC86502B2B498B6B4A6",
                          kEnter[] = "E2A7106F1CC8BB1E1318DF70AA0A3540";
    static constexpr Deed kDiscoverSettlement{"8ABDD6E9059F4573652EB4B7BA085123", kExplore},
        kDiscoverCenter{"396AB56AAA4F3C6164CC64F49E32380B", kExplore},
        kEnterSettlement{"FD73FEA2159DABE3DCF179506741D9E5", kEnter},
        kEnterHometown{"5286C0B9FF0B9F2D77C0E33D29DD97D5", kEnter},
        kHarvest{"DC9743D296E16DB90AFB6BF9DE79C7B8", "430E39CF0EEC69892A0FDB6B0DC4AA70"};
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

void TotemInteractionUi::OnOpen(const OpenScreenSignal& signal) {
    if (!_entity) {
        _entity = std::any_cast<MapEntity>(signal.With);
        if (_entity->has_static_object()) ShowPlace(_entity->static_object());
        Record(false);
    }
    Update();
}

int TotemInteractionUi::Cost() const {
    const bool isCenter = _entity->static_object().has_resource_center_info();
    if (_totems->InsideGracePeriod(_entity->id(), !isCenter)) return 0;
    return isCenter ? _gmt->TotemResourceCenterCost() : _gmt->TotemSettlementAccessCost();
}
bool TotemInteractionUi::HasEnough() const { return _inventory->Balances().totem() >= Cost(); }

void TotemInteractionUi::Refresh() {
    _description->SetTextKey(GetDeed().title);
    _useButton->SetTextKey(GetDeed().button);
    ShowCost(Cost(), HasEnough());
}

Task<> TotemInteractionUi::Use() {
    if (!HasEnough()) {
        Fire(OpenScreenSignal{.Screen = "IapShop", .PrevScreen = Id(), .IapSkuId = "general:minigames"});
        co_return;
    }
    // A resource center asks the server itself, when it is played with.
    const bool isCenter = _entity->static_object().has_resource_center_info();
    if (!isCenter && !co_await AccessSettlement()) co_return;
    Record(true);
    _totems->CompleteFirstVisit();
    Leave();
    if (IPoiEnterable* place = _mapObjects->FindEnterable(_entity->id())) place->UseTotem();
}

Task<bool> TotemInteractionUi::AccessSettlement() {
    if (!_entity->has_static_object() || _mapObjects->HasPlayerDiscoveredPoi(*_entity)) {
        const auto reply = _totems->AccessSettlement(_entity->id());
        _deals->Follow(reply);
        if (co_await Ask(reply)) co_return true;
        co_return reply->result() == Iap::AccessSettlementResponseProto::ALREADY_HAS_ACCESS;
    }
    const auto reply = _harvestApi->UncoverPoi(_entity->id(), true);
    Task<> reading = _deals->Follow(reply);
    const bool uncovered = co_await Ask(reply);
    if (!uncovered) _pingApi->GetMapObjectById(_entity->id(), _entity);
    co_await reading;
    co_return _mapObjects->HasPlayerDiscoveredPoi(*_entity);
}

void TotemInteractionUi::Record(bool entered) const {
    const auto type = _entity->id() == kPersonalSettlement                  ? TotemTappedType::HomeTown
                      : _entity->static_object().has_resource_center_info() ? TotemTappedType::ResourceCenter
                                                                            : TotemTappedType::Settlement;
    const auto fill = [&](auto& event) { event.set_totem_tapped_type(type); };
    entered ? _telemetry->Record<TotemEnteredPoiTelemetryProto>(fill)
            : _telemetry->Record<TotemTappedPoiTelemetryProto>(fill);
}

}  // namespace Orvex
