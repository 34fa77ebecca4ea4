#pragma once

#include "app/screens/ScreenEntry.h"

namespace Orvex {

// Changes what shows around the map beyond what follows from the open screen.
class IBottomLockupController {
public:
    virtual ~IBottomLockupController() = default;
    virtual void ChangeState(HudState nextState) = 0;
};

}  // namespace Orvex
