#pragma once

#include "app/screens/Dialog.h"
#include "app/widgets/UrlImageLoader.h"
#include "engine/ui/Widgets.h"
#include "social/Friends.h"

namespace Orvex {

class InventoryManager;
class PlayerInventoryUpdate;

// What friends do for each other.
class FriendsGuide : public Dialog {
public:
    Task<> Run();

private:
    Slot<Button> _closeButton{this, "closeButton"};
};

// How far a friendship has come, a heart a level.
class FriendHearts : public Dialog {
public:
    Task<> Run(std::string friendId);

private:
    class Level;
    Slot<Column> _levels{this, "levels"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<Friends> _all;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// Asks whether a friendship shall end, and ends it. False when it goes on.
class RemoveFriend : public Dialog {
public:
    Task<bool> Run(std::string friendId);

private:
    Slot<PersonRow> _person{this, "person"};
    Slot<Label> _title{this, "title"}, _text{this, "text"};
    Slot<Button> _secondaryButton{this, "secondaryButton"}, _primaryButton{this, "primaryButton"};
    Inject<Friends> _all;
    Inject<SocialApi> _social;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// So many exchanges are left until the next heart.
int TradesToNextHeart(const Friend& one, int pointsPerTrade);

// A box of the player's that may be sent.
class TradeBoxRow : public Component {
public:
    void Show(const Inventory::TradeBoxProto& box);

    Slot<Button> face{this, "face"};
    Slot<Label> name{this, "name"}, note{this, "note"};

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<UI::UrlImageLoader> _place{this, "place"};
    Inject<PlatformAPI::LocalizationManager> _texts;
};

// Why a friend's box can't be opened now: how full each pocket is, and what helps.
class NoRoomForBox : public Dialog {
public:
    Task<> Run();

private:
    Slot<Label> _resources{this, "resources"}, _cards{this, "cards"}, _games{this, "games"};
    Slot<Label> _resourcesFull{this, "resourcesFull"}, _cardsFull{this, "cardsFull"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
};

// Which of the player's boxes goes to that friend: its uid, or none.
class ChooseTradeBox : public Dialog {
public:
    Task<std::string> Run(std::string friendId);

private:
    Slot<Label> _wish{this, "wish"}, _noBoxes{this, "noBoxes"};
    Slot<Column> _boxes{this, "boxes"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<Friends> _all;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
