#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/ToastDisplay.h"
#include "avatar/PersonRow.h"
#include "social/crossgame/PlayerProfileDetails.h"
#include "social/crossgame/SocialRow.h"

namespace Orvex {

class AccountSettingsService;
class AppLinkManager;
class CorvaneFriendService;
class GameInviteService;
class InventoryManager;
class PlayerApi;
class PlayerProfileService;
class ProfileTextureGenerator;
class SocialTexts;

inline constexpr ScreenId<std::string> kFriendCorvaneProfile{"FriendCorvaneProfile"};  // the player's id

// A player across the maker's games: a friend, or without an id whoever plays. What is known stays in sight
// while it is asked for anew.
class CorvaneProfile : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& friendId) override;

private:
    Task<> Refresh();
    // These end with why they couldn't.
    Task<std::string> LoadMine();
    Task<std::string> LoadFriend();

    void ShowPlayer(const PlayerProfileDetails& profile, const Inventory::AvatarProto* avatar,
                    Faction::FactionColor faction);
    // A column with a row for each, and its heading, which hides with them.
    template <class Items, class F>
    void ShowApps(Slot<Column>& list, Slot<Element>& group, const Items& items, F fill);
    void ShowPlayed(const ProfileApps& apps, const PlayerProfileDetails& profile, bool showsNames,
                    bool showsDays, std::string_view playsNow);
    void ShowPreviews(const std::vector<const AppInfo*>& apps);
    void Lead(SocialRow& row, const AppInfo& app);
    Task<> Invite(const AppInfo& app, Ref<SocialRow> row);
    Task<> Dismiss();

    Slot<Button> _backButton{this, "backButton"}, _settingsButton{this, "settingsButton"},
        _dismissButton{this, "dismissButton"};
    Slot<Picture> _portrait{this, "portrait"};
    Slot<Label> _title{this, "title"}, _letter{this, "letter"}, _name{this, "name"},
        _nickname{this, "nickname"}, _distance{this, "distance"}, _since{this, "since"},
        _invitesTitle{this, "invitesTitle"}, _playedTitle{this, "playedTitle"};
    Slot<Element> _details{this, "details"}, _invitesGroup{this, "invitesGroup"},
        _playedGroup{this, "playedGroup"}, _previewsGroup{this, "previewsGroup"};
    Slot<Column> _invites{this, "invites"}, _played{this, "played"}, _previews{this, "previews"};
    Slot<ListFace> _face{this, "face"};
    Slot<ToastDisplay> _toast{this, "toast"};

    Inject<AccountSettingsService> _accountSettings;
    Inject<AppInfoList> _apps;
    Inject<AppLinkManager> _links;
    Inject<ClientSettingsService> _clientSettings;
    Inject<CorvaneFriendService> _friendService;
    Inject<GameInviteService> _gameInvites;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerProfileService> _profiles;
    Inject<SocialTexts> _texts;
    Ref<ProfileTextureGenerator> _portraits;
    std::string _friendId, _friendName;
    std::vector<std::string> _invited;  // the games whose invitations show
    Task<> _inviting;
};

}  // namespace Orvex
