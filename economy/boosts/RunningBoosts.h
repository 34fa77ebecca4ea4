#pragma once

#include "economy/EconomySignals.h"
#include "economy/boosts/BoostKinds.h"
#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class IPlayerApi;
class PlayerInventoryUpdate;

// Knows which boosts run, for the player or at a place, and how long they still do.
class RunningBoosts : public Service {
public:
    static BoostType TypeFor(const PlaceEntity& place);
    // Of several of one kind only the last counts. One on a tile counts for the faction that has the tile.
    const Modifier::ModifierProto* Find(Modifier::ModifierType type, const Rpc::Entity& place) const;
    // 0 when it doesn't run.
    int SecondsLeft(Modifier::ModifierType type, const PlaceEntity& place = nullptr) const;
    // The key of why the player can't start it now; empty when he can.
    const char* WhyNot(Modifier::ModifierType type, const PlaceEntity& place) const;

private:
    int LeftOf(int64_t start, Modifier::ModifierType type) const;

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<IPlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
