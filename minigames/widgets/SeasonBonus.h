#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class SeasonUtility;

// Towards a season's end games bring several times as much: how much, and for how long.
class SeasonBonus : public Component {
public:
    void OnEnable() override { OnUpdate(); }
    void OnUpdate() override;

private:
    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _bonus{this, "bonus"}, _time{this, "time"};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonUtility> _season;
    int _shownBonus = -1;
    int64_t _shownTime = -1;
};

}  // namespace Orvex
