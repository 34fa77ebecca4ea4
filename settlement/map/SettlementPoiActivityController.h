#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class BoardKit;
class GameMasterTemplateUpdate;
class SettlementActivityVisuals;
class SettlementPoiParticleSystem;

// Shows at a settlement of the map that somebody builds there: what is new appears above it for a moment, and
// a hammer works for each faction whose last work isn't long ago.
class SettlementPoiActivityController : public Component {
public:
    // The dice make way for what is new.
    explicit SettlementPoiActivityController(SettlementPoiParticleSystem& dice) : _dice(dice) {}
    void Show(MapEntity settlement) { _settlement = std::move(settlement); }

    void OnCreate() override;
    void OnEnable() override { Watch(); }
    void OnDisable() override;

private:
    using Construction = Rpc::CurrentConstructionProto;
    Task<> Watch();
    // The latest of all factions; null when nothing is recent.
    const Construction* CurrentBuildingUnderConstruction() const;
    bool IsBuilding(Faction::FactionColor faction) const;
    // False when there is nothing to see of it.
    bool Present(const Construction& construction);
    void SetHammers(bool on);

    Inject<BoardKit> _kit;
    Inject<BuildingMappings> _buildings;
    Inject<GameMasterTemplateUpdate> _gmt;
    const Ref<SettlementPoiParticleSystem> _dice;
    Ref<SettlementActivityVisuals> _visuals;
    MapEntity _settlement;
};

}  // namespace Orvex
