#pragma once

#include "engine/core/Node.h"
#include "engine/render/PosedRenderer.h"

namespace Orvex {

// Shows all shapes of the figures below it at once.
class BlendshapeTester : public Component {
public:
    float HeadType = 0;

    void OnUpdate() override {
        for (PosedRenderer* renderer : Host().GetAllInChildren<PosedRenderer>())
            std::ranges::fill(renderer->weights, HeadType * 100);
    }
};

}  // namespace Orvex
