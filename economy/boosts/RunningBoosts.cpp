/*
 * Works out how many seconds a boost still has. SecondsLeft takes the start from the modifier that
 * Find picks at a place, or from the inventory when no place is given, and LeftOf sets it against
 * the lifetime from the game master. WhyNot builds on SecondsLeft to refuse a card that runs
 * already.
 */
#include "economy/boosts/RunningBoosts.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/IPlayer.h"

namespace Orvex {

using Modifier::ModifierProto, Modifier::ModifierType;

BoostType RunningBoosts::TypeFor(const PlaceEntity& place) {
    if (!place) return BoostType::Player;
    return place->static_object().has_settlement_info() ? BoostType::Settlement : BoostType::ResourceCenter;
}

const ModifierProto* RunningBoosts::Find(ModifierType type, const Rpc::Entity& place) const {
    const ModifierProto* found = nullptr;
    for (const ModifierProto& modifier : place.static_object().modifiers())
        if (modifier.type() == type) found = &modifier;
    // A wildcard can also lie on a tile of the player's faction. One that still runs wins over the
    // place's own modifier; a spent one is passed over and the search goes on.
    if (type != Modifier::CHIT_WILDCARD) return found;
    for (const auto& tile : place.static_object().settlement_info().tiles()) {
        if (tile.value().faction() != _playerApi->PlayerFaction()) continue;
        for (const auto wildcard : {Modifier::CHIT_WILDCARD, Modifier::COUNCIL_CHIT_WILDCARD}) {
            const auto modifier = tile.value().modifiers().find(wildcard);
            if (modifier != tile.value().modifiers().end() && LeftOf(modifier->second.started(), type))
                return &modifier->second;
        }
    }
    return found;
}

int RunningBoosts::LeftOf(int64_t start, ModifierType type) const {
    const int64_t left = _gameMaster->GetBoostLifetime(type) - Utils::Epoch::SecondsElapsed(start);
    // With a lifetime of 600 and 700 seconds gone, left is -100 and the answer 0, which callers
    // read as not running.
    return int(std::max<int64_t>(left, 0));
}
int RunningBoosts::SecondsLeft(ModifierType type, const PlaceEntity& place) const {
    if (place) {
        const ModifierProto* modifier = Find(type, *place);
        return modifier ? LeftOf(modifier->started(), type) : 0;
    }
    const auto* boost = _inventory->Held().Find<Inventory::PlayerBoostProto>(type);
    return boost ? LeftOf(boost->start_time(), type) : 0;
}

const char* RunningBoosts::WhyNot(Modifier::ModifierType type, const PlaceEntity& place) const {
    const BoostType where = BoostKindOf(type).where;
    if (where == BoostType::ResourceCenter && !(place && place->static_object().has_resource_center_info()))
        return "Play this card at a <b>Resource Center</b>";
    if (where == BoostType::Settlement && !(place && place->static_object().has_settlement_info()))
        return "Play this card at a <b>Settlement</b>";
    // The checks above have made sure of a place where one is needed. A player's boost drops the
    // place, so that SecondsLeft asks the inventory.
    if (SecondsLeft(type, where == BoostType::Player ? nullptr : place))
        return "This card is already active.";
    return "";
}

}  // namespace Orvex
