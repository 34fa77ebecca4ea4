#pragma once

#include "settlement/construction/PlaceMarker.h"

namespace Orvex {

// Points at a thing of the world.
class QuickActionArrow : public PlaceMarker {
public:
    void OnJoin() override;
    void OnLateUpdate() override;
};

}  // namespace Orvex
