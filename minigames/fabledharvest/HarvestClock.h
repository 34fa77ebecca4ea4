#pragma once

#include "app/widgets/UITimer.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;

// Counts down to the start of an event, and then to its end.
class HarvestClock : public UI::UITimer {
public:
    void Follow(const FabledHarvest::FabledHarvestEventProto& event);

private:
    Inject<GameMasterTemplateUpdate> _gameMaster;
};

}  // namespace Orvex
