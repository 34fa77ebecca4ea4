#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class PlayerInventoryUpdate;

// A resource that fills up, once round for each card.
class ResourceHexProgressBar : public Picture {
public:
    bool AutoUpdate = true;
    void Follow(Resource::ResourceType type) { _type = type; }
    void UpdateDisplay(int newCount);

    void OnEnable() override;

private:
    void Fill(float count);

    Inject<PlayerInventoryUpdate> _inventory;
    Resource::ResourceType _type{};
    Tween _filling;
    int _shown = -1;
};

}  // namespace Orvex
