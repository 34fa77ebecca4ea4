#pragma once

#include "app/screens/Dialog.h"
#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/SortPicker.h"
#include "app/widgets/UrlImageLoader.h"
#include "engine/core/Flow.h"
#include "protocol/Forward.h"

namespace Orvex {

class Deals;
class InventoryApi;
class InventoryManager;
class PlayerInventoryUpdate;

namespace PlatformAPI {
class LocalizationManager;
}

// The boxes that the player has found and may send to friends.
class TradeBoxes : public Screen {
public:
    void OnCreate() override;
    void OnEnable() override { _loading = Load(); }
    void OnDisable() override;

private:
    Task<> Load();
    void ShowBoxes();
    void ShowRoom(int held);

    Slot<Button> _backButton{this, "backButton"}, _moreRoomButton{this, "moreRoomButton"};
    Slot<Label> _room{this, "room"};
    Slot<SortPicker> _sort{this, "sort"};
    Slot<Column> _boxes{this, "boxes"};
    Slot<ListFace> _face{this, "face"};
    Inject<InventoryManager> _bag;
    Inject<PlayerInventoryUpdate> _inventory;
    Flow _loading, _looking;
    Tween _pulse;
    int _order = 0;
    bool _hasLoaded = false;
};

// One of them, with the place where it was found.
class TradeBoxView : public Dialog {
public:
    Task<> Run(std::string uid);

private:
    Slot<UI::UrlImageLoader> _place{this, "place"};
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _name{this, "name"}, _address{this, "address"}, _goods{this, "goods"};
    Slot<Button> _deleteButton{this, "deleteButton"}, _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<InventoryApi> _api;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
