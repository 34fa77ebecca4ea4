#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "settlement/board/Hex.h"

namespace Orvex {

class BoardBuilding;
class BuildingApi;
class Effects;
class HarvestApi;
class SettlementActions;
class SettlementModel;
class SettlementScene;
class TapLimiter;

// Takes what a building of the open settlement has made, if there is room for it.
class BuildingHarvest : public Service {
public:
    Task<> Collect(HexVertIndex vertex);

    void OnCreate() override;

private:
    bool HasRoom(const BoardBuilding& building);
    Task<> CollectAtHome(Ref<BoardBuilding> building);
    Task<> CollectInTown(Ref<BoardBuilding> building);

    Inject<BuildingApi> _buildings;
    Inject<Effects> _effects;
    Inject<HarvestApi> _harvests;
    Inject<SettlementActions> _actions;
    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<TapLimiter> _taps;
};

}  // namespace Orvex
