#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "protocol/quests/Npc.pb.h"

namespace Orvex {

class PlayerInventoryUpdate;
class PurchaseApi;
class StorePurchases;

// What is missing to take part in a Fabled Harvest, and what of it can be had for gold at once.
class TicketsPrompt : public Dialog {
public:
    // True once the player has bought something.
    Task<bool> Run(int missingTickets, int missingTotems);

private:
    Task<> Load(uint32_t group);

    Slot<Label> _missing{this, "missing"}, _text{this, "text"};
    Slot<Column> _offers{this, "offers"};
    Slot<Button> _storeButton{this, "storeButton"}, _closeButton{this, "closeButton"};
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PurchaseApi> _store;
    Inject<StorePurchases> _purchases;
    std::vector<Npc::StoreItemProto> _items;
    int _chosen = -1;
};

}  // namespace Orvex
