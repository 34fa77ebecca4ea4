#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// The game's name; a second later the login is there.
class TitleSceneController : public Component {
public:
    void OnCreate() override;
    void OnStart() override { SpawnLogin(); }

private:
    Task<> SpawnLogin();
    Slot<CanvasGroup> _logo{this, "logo"};
};

}  // namespace Orvex
