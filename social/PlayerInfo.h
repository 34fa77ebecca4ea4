#pragma once

#include "app/screens/Screen.h"
#include "avatar/AvatarSignals.h"
#include "avatar/CustomUiAvatar.h"
#include "engine/core/Flow.h"
#include "social/Friends.h"

namespace Orvex {

class Deals;
class InventoryApi;
class PlayerApi;
class PlayerInventoryUpdate;
class TradeboxApi;

namespace PlatformAPI {
class LocalizationManager;
}

// A box of the player's that may be sent.
class TradeBoxRow : public Component {
public:
    Slot<Button> face{this, "face"};
    Slot<Picture> icon{this, "icon"};
    Slot<Label> name{this, "name"}, note{this, "note"};
};

// Somebody else. With a friend the player exchanges boxes here: what can be done next is the one green
// button.
class PlayerInfo : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& id) override;
    void OnBackKey() override;
    void OnDisable() override { _following.Stop(); }

private:
    Task<> Follow();
    Task<> AskWhoThatIs();
    void ShowPerson();
    void ShowFigure(const Acquaintance& person);
    void ShowExchange(const Friend& person);
    void ShowBox(Picture& picture, Label& text, const Inventory::TradeBoxProto* box);
    void ShowBoxes(bool show);
    bool IsMe() const;
    Task<> Act();
    Task<> Give(std::string uid);
    Task<> OpenTheirs();
    Task<> Befriend();
    Task<> Remove();

    Slot<Button> _backButton{this, "backButton"}, _removeButton{this, "removeButton"},
        _actionButton{this, "actionButton"}, _closeBoxesButton{this, "closeBoxesButton"},
        _allGamesButton{this, "allGamesButton"};
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Label> _name{this, "name"}, _level{this, "level"}, _hearts{this, "hearts"},
        _mineText{this, "mineText"}, _theirsText{this, "theirsText"}, _hint{this, "hint"},
        _noBoxes{this, "noBoxes"};
    Slot<Picture> _mine{this, "mine"}, _theirs{this, "theirs"};
    Slot<Node> _exchange{this, "exchange"}, _picker{this, "picker"};
    Slot<Column> _boxes{this, "boxes"};

    Inject<Friends> _all;
    Inject<Deals> _deals;
    Inject<InventoryApi> _steps;
    Inject<PlayerApi> _players;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SocialApi> _social;
    Inject<TradeboxApi> _trades;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::string _id, _figure;
    Acquaintance _stranger;
    Flow _following;
    Task<> _giving;
};

}  // namespace Orvex
