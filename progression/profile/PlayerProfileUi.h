/*
 * A screen that gathers player data, faction, season and achievements from several services, and
 * keeps hardly any state of its own: the last progress and a running lesson. The widgets are slots
 * and the services are injected, so the methods can use both without handing them around. OnOpen
 * drives the private methods, and Refresh is the one that also runs on later changes.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/FactionVisuals.h"
#include "app/widgets/OnlineStatusPip.h"
#include "avatar/CustomUiAvatar.h"
#include "avatar/banner/BannerContainer.h"
#include "progression/profile/AchievementsTabUI.h"
#include "progression/rankings/FactionScore.h"
#include "progression/season/SeasonClockUi.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class ModuleSpawner;
class PlayerApi;
class PlayerInventoryUpdate;
class PlayerProfileManager;
class QuestChainController;
class SeasonUtility;

// Who the player is, what they have reached, and how their season stands. The tab "Achievements" begins
// there.
class PlayerProfileUi : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnEnable() override;
    // Any other text than the known tabs just opens the profile, unless the tutorial leads on to
    // the achievements.
    void OnOpen(const std::string& tab) override;

private:
    // Asks nothing of the server and adds no handlers, so it can run as often as needed.
    void Refresh();
    // OnOpen starts these two without waiting for them; until they are done, their labels keep
    // what they had.
    Task<> LoadPoints();
    Task<> CountFriends();
    Task<> GuideToFriends();

    Slot<Button> _backButton{this, "backButton"}, _settingsButton{this, "settingsButton"},
        _avatarButton{this, "avatarButton"}, _bannerButton{this, "bannerButton"},
        _allGamesButton{this, "allGamesButton"}, _almanacButton{this, "almanacButton"},
        _achievementsButton{this, "achievementsButton"}, _friendsButton{this, "friendsButton"},
        _wishButton{this, "wishButton"};
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<OnlineStatusPip> _online{this, "online"};
    Slot<BannerContainer> _banner{this, "banner"};
    Slot<Element> _bannerFrame{this, "bannerFrame"};
    Slot<FactionName> _faction{this, "faction"};
    Slot<Label> _name{this, "name"}, _walked{this, "walked"}, _level{this, "level"},
        _experience{this, "experience"}, _points{this, "points"};
    Slot<SeasonClockUi> _seasonEnd{this, "seasonEnd"};
    Slot<Label> _standing{this, "standing"};
    Slot<ProgressBar> _xpBar{this, "xpBar"};
    Slot<FactionScore> _red{this, "red"}, _blue{this, "blue"}, _yellow{this, "yellow"};
    // Shown in place of _achievementsButton when the feature flag asks for it; the two are never
    // active together.
    Slot<AchievementsTabUI> _achievementsPage{this, "achievementsPage"};
    Slot<ScrollView> _scroll{this, "scroll"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<ModuleSpawner> _guide;
    Inject<QuestChainController> _chain;
    Inject<SeasonUtility> _season;
    float _progress = 0;  // to the next level
    // Holds the guide to the friends, so that OnOpen can tell whether it is still running.
    Flow _lesson;
};

}  // namespace Orvex
