#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class PlayerApi;
class TradeboxApi;

// Which resource the player would like to get from friends. Nothing is asked of the server when they stay
// with theirs.
class PreferredResource : public Dialog {
public:
    // Lumber stands for no choice.
    static Resource::ResourceType Of(const Core::ClientPlayerProto& player);

    Task<> Run();

private:
    void Mark(Resource::ResourceType chosen);

    Slot<Row> _resources{this, "resources"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<PlayerApi> _players;
    Inject<TradeboxApi> _trades;
};

}  // namespace Orvex
