#include "world/objects/FabledHarvests.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

bool FabledHarvests::CanEnter(const Rpc::StaticMapEntity& settlement) const {
    using Joined = Inventory::JoinedFabledHarvestGameProto;
    const auto& event = settlement.fabled_harvest();
    const int64_t lasts = _gmt->FabledHarvestProperties().spawn_properties().harvest_duration_s();
    const bool isPlayed = std::ranges::any_of(_inventory->Held().All<Joined>(), [&](const Joined& game) {
        return game.game_id() == event.id() && game.state() == Joined::FULLY_COMPLETE;
    });
    return settlement.has_fabled_harvest() && _gmt->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS) &&
           Utils::Epoch::CurrentLong() < event.start_time_s() + lasts && !isPlayed;
}

}  // namespace Orvex
