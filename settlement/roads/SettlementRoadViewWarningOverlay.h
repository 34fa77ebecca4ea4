#pragma once

#include "app/widgets/FactionVisuals.h"
#include "engine/text/DateTime.h"
#include "settlement/roads/RoadStandings.h"

namespace Orvex {

// Asks before a road is paid for that still stands for a day or more.
class SettlementRoadViewWarningOverlay : public Component {
public:
    struct Settings {
        Engine::Ticks untilDecay, untilWeeksEnd;
        const Settlement::GetRoadCountsResponseProto* counts;  // null when the server didn't tell
    };
    void Init(const Settings& settings, std::function<void(bool rebuild)> answer);
    void OnCreate() override;

private:
    void FinishPressed(bool rebuild);

    Slot<CanvasGroup> _group{this, "group"};
    Slot<UI::FactionImage> _road{this, "road"};
    Slot<RoadStandings> _standings{this, "standings"};
    Slot<Label> _expiry{this, "expiry"}, _end{this, "end"};
    Slot<Button> _cancelButton{this, "cancelButton"}, _rebuildButton{this, "rebuildButton"};
    std::function<void(bool)> _answer;
};

}  // namespace Orvex
