#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

class PlayerInventoryUpdate;

// The player's cards of one resource, and how far the next one has come. Those that show can be dealt to
// somewhere else: `co_await _stack->DealStackTo(place, 0.5f);`, then `_stack->Reset();`
class InventoryResourceCardStack : public Component {
public:
    void Follow(Resource::ResourceType type);
    void UpdateDisplay(int totalTokens);
    // All at once, each a little later than the one before, or one after the other. They are gone there.
    Task<> DealStackTo(glm::vec2 position, float duration, float interval = 0.1f, Ease ease = Ease::OutQuad,
                       bool inSequence = false);
    void Reset();

    void OnEnable() override;

private:
    Slot<Picture> _secondCard{this, "secondCard"}, _thirdCard{this, "thirdCard"}, _mainCard{this, "mainCard"},
        _noCards{this, "noCards"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Label> _count{this, "count"};
    Inject<PlayerInventoryUpdate> _inventory;
    Resource::ResourceType _type{};
    bool _isDealt = false;
};

}  // namespace Orvex
