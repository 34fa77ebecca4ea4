#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// A tile with its number on a screen: the more dots, the more often two dice show that.
class SettlementHexChitUi : public Component {
public:
    void SetOn(bool on);
    // The number, and as many dots.
    void SetAmount(int amount);
    // 0 is the star, which every throw pays.
    void SetChitText(int value);
    void SetResourceType(Resource::ResourceType resourceType);

private:
    Slot<Element> _on{this, "on"}, _off{this, "off"};
    Slot<Picture> _hexImage{this, "hexImage"};
    Slot<Label> _amountText{this, "amountText"}, _dotText{this, "dotText"};
};

}  // namespace Orvex
