/*
 * Gives the map marker what a settlement of the factions needs: a model by level and leading
 * faction, boosts, building activity, and the ways to and from a fabled harvest. GetForm notes the
 * level and faction it has shown, and OnEntityUpdated asks for a new form only when one of them
 * differs.
 */
#include "settlement/map/SettlementPOI.h"

#include "app/screens/ScreenSignals.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/SettlementRules.h"
#include "settlement/map/SettlementPoiActivityController.h"
#include "settlement/scene/SettlementPoiParticleSystem.h"
#include "world/WorldSignals.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/places/BoostsVfxManager.h"
#include "world/scene/GPSProvider.h"

namespace Orvex {

using namespace MapModels;

static const Rpc::SettlementProto& TownOf(const Rpc::Entity& entity) {
    return entity.static_object().settlement_info();
}

void SettlementPOI::OnCreate() {
    // Has to come first, since it makes the dice that Dice() dereferences below.
    SettlementMarker::OnCreate();
    _boosts = Host().Create<BoostsVfxManager>();
    _boosts->Show(*_entity);
    Host().Create<SettlementPoiActivityController>(Dice()).Show(_entity);
    On<FabledHarvestSuggestedAction>([this](const FabledHarvestSuggestedAction& signal) {
        if (signal.Uid == _entity->id()) JoinFabledHarvest();
    });
    On<EnterFromFabledHarvest>([this](const EnterFromFabledHarvest& signal) {
        if (signal.Uid != _entity->id()) return;
        // Set before Approach, so that AsksTotem already answers no on the way in.
        _comesFromFabledHarvest = true;
        Approach();
    });
}

// Keeps the level within 1 to 5: a level of 0 counts as 1, and 7 as 5.
int SettlementPOI::Level() const { return std::clamp(int(TownOf(*_entity).town_hall().level()), 1, 5); }

bool SettlementPOI::IsLocalRegion() const {
    return TownOf(*_entity).region_id() == _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
}

Place::Form SettlementPOI::GetForm() {
    _shownLevel = Level();
    _shownFaction = LeadingFaction(TownOf(*_entity).faction_vp_amounts());
    return {_look->Model(&Tile, 0x9CD07C, kPlaceRadius), _look->Model(&Community, _shownLevel),
            _shownFaction};
}

void SettlementPOI::OnEntityUpdated() {
    if (_boosts) _boosts->Show(*_entity);
    if (auto* activity = Host().GetInChildren<SettlementPoiActivityController>()) activity->Show(_entity);
    if (_shownLevel != Level() || _shownFaction != LeadingFaction(TownOf(*_entity).faction_vp_amounts()))
        RefreshState(true);
}

void SettlementPOI::OnVisit(bool begins) {
    // Leaves the flag alone when a visit begins and clears it when the visit ends, so the next one
    // may ask for a totem again.
    _comesFromFabledHarvest &= begins;
    if (begins)
        Fire(GPSInRangeSignal{_entity});
    else
        Fire(GPSOutOfRangeSignal{_entity});
}

Task<> SettlementPOI::JoinFabledHarvest() {
    // Closing the screen lets Visit go on to Leave, which clears _opened; only then can
    // CanBeTapped turn true. The wait also lasts while SetTapEnabled has switched the taps off.
    Fire(CloseScreenSignal{Screen()});
    co_await Until([this] { return CanBeTapped(); });
    if (_fabledHarvests->CanEnter(_entity->static_object())) co_await OpenPanel(kFabledHarvestJoin);
}

}  // namespace Orvex
