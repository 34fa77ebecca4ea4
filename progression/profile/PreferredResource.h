#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class Choices;
class Deals;
class PlayerInventoryUpdate;
class TradeboxApi;

// Which resource the player would like to get from friends. Nothing is asked of the server when they stay
// with theirs.
class PreferredResource : public Dialog {
public:
    static Resource::ResourceType Of(const PlayerInventoryUpdate& inventory);

    Task<> Run();

private:
    void Mark(Resource::ResourceType chosen);

    Slot<Row> _resources{this, "resources"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<Choices> _choices;
    Inject<Deals> _deals;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<TradeboxApi> _trades;
};

}  // namespace Orvex
