/*
 * Works out from the player's harvest records and the game master's settings whether a place can
 * be harvested and how many seconds are left. The full cooldown depends on the kind of place,
 * active boosts shorten it, and the time since the last harvest is taken off. Setup names the
 * place whose boosts come from _entity, which update signals keep current; for other places the
 * entity manager is asked, if there is one.
 */
#include "world/objects/PoiDepletedTimer.h"

#include "platform/plugin/GameEntityManager.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/ValueList.h"
#include "runtime/Epoch.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Utils::Epoch;

void PoiDepletedTimer::OnCreate() {
    On<StaticMapEntityUpdated>([this](const StaticMapEntityUpdated& signal) {
        // Updates for other places are ignored, and before Setup there is nothing to replace.
        if (_entity && signal.Entity->id() == _entity->id()) _entity = signal.Entity;
    });
}

const Inventory::HarvestedPoiProto* PoiDepletedTimer::RecordOf(const std::string& uid) const {
    return _inventory->Held().Find<Inventory::HarvestedPoiProto>(uid);
}

bool PoiDepletedTimer::IsBoostActive(const std::string& uid, Modifier::ModifierType type) const {
    // The opened place comes first, then the entity manager. If neither knows the place, no boost
    // counts as active.
    MapEntity entity = _entity && _entity->id() == uid ? _entity
                       : _entities                     ? _entities->Find<Rpc::Entity>(uid)
                                                       : nullptr;
    return entity && IsBoosted(entity->static_object(), type, _gameMaster->GetBoostLifetime(type),
                               Epoch::CurrentLong());
}

// Without what boosts take off.
int32_t PoiDepletedTimer::FullCooldown(const std::string& uid, bool isResourceCenter) const {
    // A resource center is decided by the flag alone; the two fixed ids matter only for
    // settlements.
    return isResourceCenter             ? _gameMaster->ResourceCenterPoiCooldownSeconds()
           : uid == kSoloSettlement     ? _gameMaster->PersonalSettlementPoiCooldownSeconds()
           : uid == kPersonalSettlement ? _gameMaster->GoldenSettlementPoiCooldownSeconds()
                                        : _gameMaster->SettlementPoiCooldownSeconds();
}

bool PoiDepletedTimer::IsHarvestable(PoiType poiType, const std::string& uid) {
    if (!_inventory->HasInventory() || uid.empty()) return false;
    const bool isResourceCenter = poiType == PoiType::ResourceCenter;
    // A place without a record is ready at once. This has to be asked first, because
    // CooldownTimeRemaining gives the whole cooldown for such a place.
    return !RecordOf(uid) || (CooldownTimeRemaining(uid, isResourceCenter) < 1 &&
                              !(isResourceCenter && ReachedMaxDailyHarvest(uid)));
}

// With a full cooldown of 300 s, a plentiful harvest reduction of 60 and a harvest 100 s ago, 300
// - 60 - 100 = 140 s remain.
int64_t PoiDepletedTimer::CooldownTimeRemaining(const std::string& uid, bool isResourceCenter) {
    int64_t cooldown = FullCooldown(uid, isResourceCenter);
    if (IsBoostActive(uid, Modifier::PLENTIFUL_HARVEST))
        cooldown = std::max<int64_t>(0, cooldown - _gameMaster->PlentifulHarvestCooldownReductionSeconds());
    if (isResourceCenter && IsBoostActive(uid, Modifier::PRODUCTIVITY))
        cooldown -= ListValue(_gameMaster->ModifierSettings().productivity_strength());
    const auto* record = RecordOf(uid);
    return record ? std::max<int64_t>(0, record->last_harvested() + cooldown - Epoch::CurrentLong())
                  : cooldown;
}

// Measured against the cooldown without boosts, so a boosted place starts above 0: with 300 s in
// full and 140 left, it is (300 - 140) / 300, about 0.53.
float PoiDepletedTimer::CooldownProgress(const std::string& uid, bool isResourceCenter) {
    const auto total = float(FullCooldown(uid, isResourceCenter));
    // No cooldown means ready, and the division below needs a total above zero.
    if (total <= 0) return 1;
    return std::clamp((total - float(CooldownTimeRemaining(uid, isResourceCenter))) / total, 0.f, 1.f);
}

bool PoiDepletedTimer::ReachedMaxDailyHarvest(const std::string& uid) {
    const auto* record = RecordOf(uid);
    // The count only matters if the last harvest was today by local time; a full count from
    // yesterday doesn't block the place.
    return record && record->num_harvests() >= _gameMaster->MaxDailyHarvests() &&
           Epoch::FromEpochTime(record->last_harvested()).ToLocal().Date() ==
               Epoch::GetCurrentLocalTime().Date();
}

}  // namespace Orvex
