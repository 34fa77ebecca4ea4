#pragma once

#include "engine/core/Node.h"

namespace Orvex {

// Tells others that its node is destroyed.
class EngineMessageRouter : public Component {
public:
    HandlerList<Node&> OnDestroyMessage;
    void OnDestroy() override { OnDestroyMessage.Run(Host()); }
};

}  // namespace Orvex
