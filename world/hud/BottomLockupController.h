#pragma once

#include "app/screens/ScreenSignals.h"
#include "app/widgets/OnlineStatusPip.h"
#include "avatar/LoadUiAvatar.h"
#include "economy/boosts/BoostBar.h"
#include "economy/shop/IapNotificationController.h"
#include "economy/widgets/CurrencyLabel.h"
#include "economy/widgets/OpenInventoryBag.h"
#include "economy/widgets/ResourcesUi.h"
#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"
#include "world/IBottomLockupController.h"
#include "world/hud/CompassController.h"
#include "world/hud/HearthlightNotificationPopout.h"
#include "world/hud/InboxNotification.h"
#include "world/hud/NotificationBadge.h"
#include "world/hud/ParkPlayUI.h"
#include "world/objects/totems/TotemProfileButtonUi.h"

namespace Orvex {

class InventoryManager;
class IQuestSidebar;
class ModuleSpawner;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class QuestChainController;
class ScreenHistoryManager;
class SeasonUtility;
class TapLimiter;

// What dice games bring in the last days of a season.
inline constexpr ScreenId<> kSeasonBonus{"Season72Hour"};

// Everything around the map: what the player owns above, the ways to everything else below. What of it shows
// follows from the open screen.
class BottomLockupController : public Component, public IBottomLockupController {
public:
    void ChangeState(HudState nextState) override;
    HudState CurrState() const { return _state; }

    // What the player had no room for, if there is something, as soon as nothing else is in the way. Asks the
    // server when nothing is known of.
    void ShowLostRewards();
    bool LostRewardsUIActive() const;
    bool CanSendLevelUpSignal() const;
    // The quest of that id at the side of the map; null when it isn't there.
    Node* GetQuestBubbleObj(std::string_view uid) const;

    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Way;
    static const Way kWays[];

    void OnOpenScreen(const OpenScreenSignal& signal);
    void OnCloseScreen(const CloseScreenSignal& signal);
    void Follow(std::string_view screen);
    void Arrange();
    void PlaceBackpack(bool isInSettlement);
    void OnInventoryUpdated();
    void Take(const Way& way);
    bool IsNeeded(const Way& way) const;
    std::string FirstOpen(std::span<const std::string_view> screens) const;

    Task<> OfferLostRewards();
    Task<> GuideInWorld();
    Task<> GuideToRanking();
    Task<> PointAtTotem();
    Task<> PointAtRanking(std::string step);
    bool WantsStrategyMapIntro() const;
    bool WantsFindSettlementIntro() const;

    Slot<CanvasGroup> _root{this, "root"}, _content{this, "content"};
    Slot<ResourcesUi> _resources{this, "resources"};
    Slot<Button> _inventoryButton{this, "backpackButton"}, _rankingButton{this, "rankingButton"},
        _iapStoreButton{this, "shopButton"}, _playerProfileButton{this, "profileButton"},
        _notificationButton{this, "newsButton"}, _mapButton{this, "mapButton"},
        _menuButton{this, "menuButton"}, _buildingsButton{this, "buildingsButton"},
        _hearthlightButton{this, "hearthlightButton"}, _chatButton{this, "chatButton"};
    Slot<Label> _chatNews{this, "chatNews"}, _friendNews{this, "friendNews"};
    Slot<Element> _hearthlightNews{this, "hearthlightNews"};
    Slot<NotificationBadge> _notifications{this, "notifications"};
    Slot<LoadUiAvatar> _portrait{this, "portrait"};
    Slot<OnlineStatusPip> _online{this, "online"};
    Slot<Label> _level{this, "level"};
    Slot<Button> _bonusMultiplier{this, "bonusMultiplier"};
    Slot<Picture> _devCardsFull{this, "devCardsFull"};
    Slot<CompassController> _compass{this, "compass"};
    Slot<TotemProfileButtonUi> _totemProfile{this, "totemProfile"};
    Slot<CurrencyLabel> _totemTokens{this, "totemTokens"};
    Slot<Element> _bannerRoom{this, "bannerRoom"};  // keeps them below the name of a place
    Slot<Element> _bottomRow{this, "bottomRow"};
    Slot<TouchArea> _totemShop{this, "totemShop"};  // leads to where they are sold
    Slot<OpenInventoryBag> _bag{this, "bag"};
    Slot<IapNotificationController> _shopNotice{this, "shopNotice"};
    Slot<BoostBar> _boosts{this, "boosts"};
    Slot<ParkPlayUI> _parkPlay{this, "parkPlay"};
    Slot<InboxNotification> _inboxNotification{this, "inboxNotification"};

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HearthlightController> _hearthlight;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<QuestChainController> _quests;
    Inject<ScreenHistoryManager> _history;
    Inject<SeasonUtility> _season;
    Inject<TapLimiter> _taps;
    Inject<TotemsController> _totems;
    HudState _state = HudState::Hidden, _visibleState = HudState::WorldView;
    Flow _routine;      // what a state starts ends with it
    Flow _lostRewards;  // however many ask
    float _lastBonus = 0;
};

}  // namespace Orvex
