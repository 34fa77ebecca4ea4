#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Hangs over a thing of the world and points at it.
class QuickActionArrow : public Picture {
public:
    Ref<Node> target;

    // A finger on it means the thing.
    bool BlocksTouches() const override { return false; }
    void OnJoin() override;
    void OnLateUpdate() override;
};

}  // namespace Orvex
