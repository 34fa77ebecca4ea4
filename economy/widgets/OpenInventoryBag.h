#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

class SoundManager;

// The picture of the bag: it gives way when something has flown into it.
class OpenInventoryBag : public Picture {
public:
    bool UseUnscaledTime = false;
    void OnCreate() override { On(&OpenInventoryBag::OnItemCollected); }

private:
    void OnItemCollected(const UIBagItemCollectedSignal& signal);

    Inject<SoundManager> _sound;
    Tween _punch;
};

}  // namespace Orvex
