#pragma once

#include "settlement/construction/PlaceMarker.h"

namespace Orvex {

// Points at a piece of the board. A tap on it means the piece.
class QuickActionArrow : public PlaceMarker {
public:
    void OnJoin() override;
    void OnLateUpdate() override;
};

}  // namespace Orvex
