#pragma once

#include "engine/core/Scoped.h"

namespace Engine {
class Texture;
}

namespace Orvex {

class PlayerInventoryUpdate;

// Draws the player's hometown as it stands now, for screens that show it elsewhere.
class GoldenSettlementPoiPreviewer : public Service {
public:
    // Null without a hometown.
    std::shared_ptr<Texture> Render();

private:
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
