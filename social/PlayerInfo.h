/*
 * Declares the screen for one other player, opened with a PlayerLink that says whom to show.
 * Coming back to it runs Begin again and not OnOpen. The steps that may wait are coroutines, while
 * the Show methods return at once, so what both need is kept in members such as _id, _gameId and
 * _record.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UITimer.h"
#include "avatar/AvatarSignals.h"
#include "avatar/CustomUiAvatar.h"
#include "avatar/banner/BannerContainer.h"
#include "engine/core/Flow.h"
#include "social/Friends.h"

namespace Orvex {

class CollectibleTradeboxVisuals;
class Deals;
class InventoryApi;
class InventoryManager;
class PlayerApi;
class PrivateGames;
class TradeboxApi;

// Somebody else. With a friend the player exchanges boxes here: what can be done next is the one green
// button.
class PlayerInfo : public ScreenFor<PlayerLink> {
public:
    PlayerInfo();
    // The body stays out of the header because _record is a unique_ptr: wherever its deletion is
    // compiled, the message type has to be complete.
    ~PlayerInfo() override;
    void OnCreate() override;
    void OnOpen(const PlayerLink& link) override;
    void OnReturn() override { Begin(); }
    void OnDisable() override;

private:
    void Begin();
    Task<> Follow();
    Task<> AskWhoThatIs();
    void ShowPerson();
    void ShowFigure(const Acquaintance& person);
    void ShowNumbers();
    void ShowBanner();
    void Say(const char* text, const std::string& more = "");
    void ShowExchange(const Friend& person);
    void ShowBox(Picture& picture, Label& text, const Inventory::TradeBoxProto* box, bool isSent);
    void ShowCrate(const Inventory::TradeBoxProto* box);
    void Play(const char* motion);
    bool IsMe() const;
    Task<> Act();
    Task<> Give();
    Task<> OpenTheirs();
    Task<> Befriend();
    Task<> Remove();

    Slot<Button> _backButton{this, "backButton"}, _removeButton{this, "removeButton"},
        _actionButton{this, "actionButton"}, _heartsButton{this, "heartsButton"},
        _allGamesButton{this, "allGamesButton"};
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<BannerContainer> _banner{this, "banner"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Label> _name{this, "name"}, _level{this, "level"}, _mineText{this, "mineText"},
        _theirsText{this, "theirsText"}, _hint{this, "hint"};
    Slot<UI::UITimer> _pause{this, "pause"};  // until the next box
    Slot<Picture> _mine{this, "mine"}, _theirs{this, "theirs"};
    Slot<Node> _exchange{this, "exchange"}, _gameGroup{this, "gameGroup"}, _numberGroup{this, "numberGroup"},
        _footer{this, "footer"};
    Slot<Grid> _milestones{this, "milestones"}, _numbers{this, "numbers"};

    Inject<Friends> _all;
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _steps;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<PrivateGames> _games;
    Inject<SocialApi> _social;
    Inject<TradeboxApi> _trades;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::string _id, _gameId, _figure;
    // Not owned, so it has to point at text that outlives its use here, such as a literal. Null
    // until something is stored.
    const char* _failure = nullptr;                    // of what the player did last
    std::unique_ptr<Core::ClientPlayerProto> _record;  // what everybody may know of them
    Ref<CollectibleTradeboxVisuals> _crate;
    std::string _crateUid;
    // Declared last and so destroyed first, while the slots, ids and record above still exist. A
    // new member that a running coroutine uses belongs above it.
    Flow _following;
};

}  // namespace Orvex
