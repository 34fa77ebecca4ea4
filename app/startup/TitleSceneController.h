#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// The game's name; a second later the login is there.
class TitleSceneController : public Component {
public:
    // For whoever refused to tell where they are, and thinks better of it.
    void OnTryAgainClick() { ProcessAppStart(); }
    void OnCreate() override;
    void OnStart() override { SpawnLogin(); }

private:
    void ProcessAppStart();
    Task<> SpawnLogin();
    Slot<CanvasGroup> _logo{this, "logo"};
};

}  // namespace Orvex
