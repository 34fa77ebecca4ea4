#pragma once

#include "engine/text/DateTime.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Asks before a road is paid for that still stands for a day or more.
class SettlementRoadViewWarningOverlay : public Component {
public:
    void Init(Engine::Ticks untilDecay, Engine::Ticks untilWeeksEnd,
              std::function<void(bool rebuild)> answer);
    void OnCreate() override;

private:
    void FinishPressed(bool rebuild);

    Slot<Label> _expiry{this, "expiry"}, _end{this, "end"};
    Slot<Button> _cancelButton{this, "cancelButton"}, _rebuildButton{this, "rebuildButton"};
    std::function<void(bool)> _answer;
};

}  // namespace Orvex
