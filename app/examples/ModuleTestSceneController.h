#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Shows developers how flows are written: each press of the test button runs the next one.
class ModuleTestSceneController : public Component {
public:
    void OnCreate() override;

private:
    Task<> RunNext();
    Task<> OneAfterTheOther();
    Task<> SideBySide();
    Task<> MadeWhenItIsDue();
    Task<> UntilPressed();
    Task<> Delay(float seconds) { co_await Seconds(seconds); }
    Task<float> Generate();

    Slot<Button> _testButton{this, "testButton"}, _moduleButton{this, "moduleButton"};
    size_t _next = 0;
};

}  // namespace Orvex
