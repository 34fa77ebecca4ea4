#pragma once

#include "app/widgets/SlideInPanel.h"
#include "avatar/AvatarContainer.h"

namespace Orvex {

// Sliders for a body unlike those to choose from.
class BodyShapePanel : public SlideInPanel {
public:
    HandlerList<> Changed;

    void Open(AvatarContainer& avatar);
    void OnCreate() override;

private:
    Slot<Slider> _shoulders{this, "shoulders"}, _belly{this, "belly"}, _arms{this, "arms"},
        _hips{this, "hips"}, _legs{this, "legs"};
    Slot<Button> _doneButton{this, "doneButton"};
    Ref<AvatarContainer> _avatar;
};

}  // namespace Orvex
