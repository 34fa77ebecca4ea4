#pragma once

#include "app/widgets/AutoScaleInOutAnimation.h"
#include "app/widgets/SlideInPanel.h"

namespace Orvex {

// Below the cards, while some are chosen for salvage.
class InventorySalvage : public SlideInPanel {
public:
    Slot<Label> points{this, "points"};
    Slot<Button> cancelButton{this, "cancelButton"}, salvageButton{this, "salvageButton"};

    void OnCreate() override {
        SlideInPanel::OnCreate();
        _icon->Host().Add<AutoScaleInOutAnimation>();
    }

private:
    Slot<Picture> _icon{this, "icon"};
};

}  // namespace Orvex
