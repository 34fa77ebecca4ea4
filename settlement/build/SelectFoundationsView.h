#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Points at the plots where a building could stand, while the player chooses one.
class SelectFoundationsView : public Component {
public:
    void Show(bool isChoosing) { _hint->Show(isChoosing); }
    void PointAt(std::span<Node* const> plots);

private:
    Slot<Node> _arrows{this, "arrows"};
    Slot<Label> _hint{this, "hint"};
};

}  // namespace Orvex
