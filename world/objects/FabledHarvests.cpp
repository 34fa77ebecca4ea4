/*
 * Decides whether a settlement's harvest event can be entered, and brings the event in a
 * settlement's data up to date. Both depend on IsOver, which takes the start from the event but
 * the duration from the game's current rules, so a change of the rules also moves the end of
 * events already running.
 */
#include "world/objects/FabledHarvests.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/minigames/FabledHarvest.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

bool FabledHarvests::CanEnter(const Rpc::StaticMapEntity& settlement) const {
    using Joined = Inventory::JoinedFabledHarvestGameProto;
    // An unset event reads as an empty message, so it can be looked at before has_fabled_harvest()
    // is asked below.
    const auto& event = settlement.fabled_harvest();
    const bool isPlayed = std::ranges::any_of(_inventory->Held().All<Joined>(), [&](const Joined& game) {
        return game.game_id() == event.id() && game.state() == Joined::FULLY_COMPLETE;
    });
    return settlement.has_fabled_harvest() && _gmt->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS) &&
           !IsOver(event) && !isPlayed;
}

bool FabledHarvests::IsOver(const FabledHarvest::FabledHarvestEventProto& event) const {
    const auto& rules = _gmt->FabledHarvestProperties().spawn_properties();
    // The last moment counts as over: a start at 1000 with a duration of 600 ends at 1600.
    return Utils::Epoch::CurrentLong() >= event.start_time_s() + rules.harvest_duration_s();
}

FabledHarvests::Settlement FabledHarvests::Renew(const Settlement& settlement) const {
    // Works on a copy, so whoever holds the old settlement sees no change.
    auto renewed = std::make_shared<Rpc::StrategySettlement>(*settlement);
    auto& data = *renewed->mutable_map_data();
    const MapEntity place = _mapObjects->GetMapEntity(data.settlement_id());
    // The object on the map has the newer word; if it isn't there, the event already in the data
    // stays. The check for the end comes after this, so that it judges the event taken over.
    if (place && place->has_static_object())
        *data.mutable_fabled_harvest() = place->static_object().fabled_harvest();
    if (IsOver(data.fabled_harvest())) data.clear_fabled_harvest();
    return renewed;
}

}  // namespace Orvex
