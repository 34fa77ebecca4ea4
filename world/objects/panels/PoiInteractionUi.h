/*
 * Declares the sheet that offers exploring or sending the totem, depending on the distance to the
 * place. The handlers share the entity and the range flag, while the panel's resting position and
 * its one slide serve the movements.
 */
#pragma once

#include "app/widgets/FactionVisuals.h"
#include "world/objects/MapEntity.h"
#include "world/objects/panels/PoiPanel.h"

namespace Orvex {

class FabledHarvests;
class GameMasterTemplateUpdate;
class MapObjects;
class PlayerInventoryUpdate;
class TotemsController;

// A place that is too far away: the player comes nearer, or sends the totem there. Follows the player's
// steps.
class PoiInteractionUi : public PoiPanel {
public:
    void OnCreate() override;
    void OnOpen(const MapEntity& entity) override;
    void OnUpdate() override;

protected:
    void Refresh() override;

private:
    bool IsInRange() const;
    bool HasEnough() const;
    void Turn();
    void Explore();
    Task<> UseTotem();

    Slot<Panel> _panel{this, "panel"};
    Slot<UI::FactionImage> _totem{this, "totem"};
    Slot<Label> _title{this, "title"}, _paying{this, "paying"};
    Slot<Button> _exploreButton{this, "exploreButton"}, _useTotemButton{this, "useTotemButton"},
        _fabledHarvestButton{this, "fabledHarvestButton"};
    Inject<FabledHarvests> _fabledHarvests;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<MapObjects> _mapObjects;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<TotemsController> _totems;
    // Null until OnOpen has accepted a place, so what runs each frame has to check it.
    MapEntity _entity;
    // Refresh and Explore go by this stored value and don't measure the range themselves.
    bool _inRange = false;
    glm::vec2 _home{0};
    // Holds the opening slide or a turn, whichever started last.
    Tween _slide;
};

}  // namespace Orvex
