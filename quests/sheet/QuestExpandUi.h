#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class PlayerInventoryUpdate;
class PurchaseApi;
class StorePurchases;

// The quest book is full: the shop may have more room.
class QuestExpandUi : public Dialog {
public:
    Task<> Run();

private:
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _warning{this, "warning"};
    Slot<Button> _buyButton{this, "buyButton"}, _closeButton{this, "closeButton"};
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PurchaseApi> _store;
    Inject<StorePurchases> _purchases;
};

}  // namespace Orvex
