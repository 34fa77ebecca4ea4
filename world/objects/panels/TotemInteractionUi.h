#pragma once

#include "guide/ModuleSpawner.h"
#include "world/objects/MapEntity.h"
#include "world/objects/panels/PoiPanel.h"

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class HarvestApi;
class InventoryManager;
class MapObjects;
class PingApi;
class PlayerInventoryUpdate;
class TotemsController;

// Asks whether the totem shall act at a place that only it can reach, and what that costs.
class TotemInteractionUi : public PoiPanel {
public:
    void OnCreate() override;
    void OnOpen(const MapEntity& entity) override;
    void OnReturn() override { Update(); }

protected:
    void Refresh() override;

private:
    struct Deed;
    const Deed& GetDeed() const;
    int Cost() const;
    bool HasEnough() const;
    Task<> Use();
    Task<bool> AccessSettlement();

    Slot<Label> _description{this, "description"}, _paying{this, "paying"};
    Slot<Button> _useButton{this, "useButton"};
    Inject<Deals> _deals;
    Inject<HarvestApi> _harvestApi;
    Inject<MapObjects> _mapObjects;
    Inject<ModuleSpawner> _modules;
    Inject<PingApi> _pingApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<TotemsController> _totems;
    MapEntity _entity;
    TutorialHand _hand;  // on the first visit
};

}  // namespace Orvex
