#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// The robber is on the player's side: it rises from below the screen and leaves that way.
class RobberNotificationPanel : public Component {
public:
    // Ends when the player has understood.
    Task<> Show();

    void OnCreate() override { _panel->Hide(); }

private:
    Task<> Hide();

    Slot<Panel> _panel{this, "panel"};
    Slot<Button> _confirmButton{this, "confirmButton"};
};

}  // namespace Orvex
