#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

class PlayerInventoryUpdate;

// How much the player has of something, always as it is now: `_gold->Follow(Resource::GOLD);` or, in a
// layout, {"part": "gold", "resource": "GOLD"}. Tickets of both kinds count together.
class CurrencyLabel : public Label {
public:
    // Of resources the pieces of the next card, in place of whole cards.
    bool DisplayTokenPercent = false;
    void Follow(Resource::ResourceType type);

    void Configure(const nlohmann::json& look) override;
    void OnEnable() override;

private:
    void Count(const Resource::CurrencyProto& balances, float seconds);

    Inject<PlayerInventoryUpdate> _inventory;
    Resource::ResourceType _type{};
    Tween _counting;
    int _shown = -1;
};

}  // namespace Orvex
