#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class TutorialHandController;

// Tells how a heap is harvested, with a hand that sweeps through it.
class SwipeHint : public Label {
public:
    void OnCreate() override { Hide(); }
    void Begin();
    void End();

private:
    Task<> Sweep();

    Ref<TutorialHandController> _hand;
    Task<> _sweeping;
};

}  // namespace Orvex
