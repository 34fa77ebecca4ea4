#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class Deals;
class PlayerInventoryUpdate;
class PurchaseApi;
class StorePurchases;

// More room for quests, if the shop has some.
class QuestExpandUi : public Dialog {
public:
    enum Mode { Normal, OutOfSpace };
    Task<> Run(Mode mode);

private:
    Slot<Picture> _icon{this, "icon"};  // leaps while the player waits
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _warning{this, "warning"};
    Slot<Button> _buyButton{this, "buyButton"}, _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PurchaseApi> _store;
    Inject<StorePurchases> _purchases;
};

}  // namespace Orvex
