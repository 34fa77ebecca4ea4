#pragma once

#include "settlement/construction/PlaceMarker.h"

namespace Orvex {

// Over a building that has reached a new level.
class BuildScreenUpgradeIcon : public PlaceMarker {
public:
    void OnJoin() override {
        PlaceMarker::OnJoin();
        SetStyle("avatar gold");
        SetIcon("upgrade");
        screenOffset = {0, 40};
    }
};

}  // namespace Orvex
