#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

// A place where the player has been, on the map of the world. Of several that would cover each other one
// stands for all and says how many they are.
class MapOutpostPin : public Component {
public:
    void Init(const Inventory::SettlementPlayerDataProto& settlement, glm::vec2 place);
    void UpdateAmount(int amount, bool show);
    int Amount() const { return _amount; }

    const Inventory::SettlementPlayerDataProto& Settlement() const { return _settlement; }
    glm::vec2 StartPosition() const { return _place; }
    HandlerList<MapOutpostPin&> Pressed;  // only while it stands for itself

    void OnCreate() override;

private:
    Slot<Button> _outpostButton{this, "outpostButton"};
    Slot<Label> _textAmount{this, "textAmount"};
    Ref<CanvasGroup> _canvasGroup;
    Inventory::SettlementPlayerDataProto _settlement;
    glm::vec2 _place{0};
    int _amount = 1;
};

}  // namespace Orvex
