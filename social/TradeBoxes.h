#pragma once

#include "app/screens/Dialog.h"
#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/RarityVisuals.h"
#include "app/widgets/SortPicker.h"
#include "app/widgets/UrlImageLoader.h"
#include "economy/rewards/Gifts.h"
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
    Task<> Look(std::string uid);

    Slot<Button> _backButton{this, "backButton"}, _moreRoomButton{this, "moreRoomButton"};
    Slot<Label> _room{this, "room"};
    Slot<SortPicker> _sort{this, "sort"};
    Slot<Column> _boxes{this, "boxes"};
    Slot<ListFace> _face{this, "face"};
    Inject<Deals> _deals;
    Inject<InventoryApi> _api;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Flow _loading, _looking;
    Tween _pulse;
    int _order = 0;
    bool _hasLoaded = false;
};

// A box, with the place where it was found. The player may open that of a friend, and throw away their own.
// False when they do neither.
class TradeBoxView : public Dialog {
public:
    Task<bool> Run(std::shared_ptr<const Inventory::TradeBoxProto> box, bool isMine);

private:
    Slot<UI::UrlImageLoader> _place{this, "place"};
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _name{this, "name"}, _address{this, "address"}, _goods{this, "goods"};
    Slot<Button> _deleteButton{this, "deleteButton"}, _openButton{this, "openButton"},
        _closeButton{this, "closeButton"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// What an opened box has brought: it comes out line by line, until the player takes it.
class TradeBoxContents : public Dialog {
public:
    Task<> Run(std::vector<Gift> contents, Rarity::Rarity rarity);

private:
    Slot<UI::RarityText> _rarity{this, "rarity"};
    Slot<Column> _contents{this, "contents"};
    Slot<Button> _collectButton{this, "collectButton"};
};
// Its cards first.
std::vector<Gift> ContentsOf(Container& scope, const Inventory::RewardsProto& rewards);

}  // namespace Orvex
