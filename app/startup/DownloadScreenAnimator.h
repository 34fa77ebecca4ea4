#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A hammer that works on a house while the player waits for a download. Its clips hold the strokes and their
// sounds.
class DownloadScreenAnimator : public Component {
public:
    void OnCreate() override;

private:
    void HammerParticlesSparks();

    Slot<Picture> _hammer{this, "hammer"};
    Slot<CanvasGroup> _sparkGroups{this, "sparkGroups"};  // a spark in each
    Ref<Animator> _settlementAnimator;
    std::vector<Node*> _sparks;
};

}  // namespace Orvex
