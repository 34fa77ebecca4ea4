#pragma once

#include "engine/text/EnumNames.h"

namespace Orvex {

// What shows around the map.
NAMED_ENUM(HudState, int32_t, WorldView, WorldViewTotem, TotemInteraction, PoiInteraction, SettlementView,
           RewardsView, Hidden, PersonalSettlementView = 8, QuestStatus, Workshop, FabledHarvest = 12)

// Changes that beyond what follows from the open screen.
class IBottomLockupController {
public:
    virtual ~IBottomLockupController() = default;
    virtual void ChangeState(HudState nextState) = 0;
};

}  // namespace Orvex
