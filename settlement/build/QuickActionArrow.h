#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Hangs over a thing of the world and points at it.
class QuickActionArrow : public Picture {
public:
    Ref<Node> target;

    void OnJoin() override;
    void OnLateUpdate() override;
};

}  // namespace Orvex
