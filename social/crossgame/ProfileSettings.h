/*
 * Declares the screens for the player's own profile settings and for those about a friend. Both
 * load when they are opened and keep a copy of the shown profile, which their later actions work
 * from. Widgets are bound by name through Slot and services come through Inject, while the Task
 * methods finish later than the call that starts them.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/ToastDisplay.h"
#include "social/crossgame/AccountSettingsService.h"
#include "social/crossgame/PlayerProfileDetails.h"
#include "social/crossgame/ToggleSettingWidget.h"

namespace Engine {
class Device;
}

namespace Orvex {

class AccountLinkService;
class Choices;
class SocialRow;
class CorvaneFriendService;
class OnboardingService;
class PlayerProfileService;
class SocialTexts;

inline constexpr ScreenId<> kMyProfileSetting{"MyProfileSetting"};
// Opening this screen takes the id as its argument, which arrives in OnOpen.
inline constexpr ScreenId<std::string> kFriendProfileSetting{"FriendProfileSetting"};  // the player's id

// What the player's profile shows, and to whom. Each change is saved at once.
class MyProfileSettingGuiController : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override { Load(); }
    // Goes the same way as the back button, so that a proposed name is saved here too.
    void OnBackKey() override { Leave(); }

private:
    using Settings = Corvane::Platform::Protos::AccountSettingsProto;
    using Consent = void (Settings::*)(ConsentStatus);

    // Also serves as the retry after a failed load.
    Task<> Load();
    void ShowNames(const PlayerProfileDetails& profile);
    Task<> ChooseName(std::string appKey);
    void Leave();
    // `valueIfUnset` is what the toggle shows as long as `now` holds no decision.
    void ShowConsent(Slot<ToggleSettingWidget>& toggle, ConsentStatus now, bool valueIfUnset, Consent write);
    // `what` names the toggle, `write` is the setter to call, and the result tells whether the
    // server accepted it.
    Task<bool> SaveConsent(std::string what, Consent write, bool on);
    void ShowLogins();
    // `on` links and false unlinks; the result is true when the wanted state has been reached.
    Task<bool> Link(std::string provider, bool on);
    Task<> ChangeFullName();
    // Takes the key of a text, not the text itself.
    void ShowError(std::string_view key);

    Slot<Button> _backButton{this, "backButton"}, _helpButton{this, "helpButton"},
        _fullNameButton{this, "fullNameButton"};
    Slot<Element> _content{this, "content"}, _namesGroup{this, "namesGroup"},
        _fullNameGroup{this, "fullNameGroup"}, _loginsGroup{this, "loginsGroup"};
    Slot<Column> _names{this, "names"}, _logins{this, "logins"};
    Slot<ToggleSettingWidget> _online{this, "online"}, _lastPlayed{this, "lastPlayed"},
        _codeName{this, "codeName"}, _abiVisibility{this, "abiVisibility"};
    Slot<Label> _fullName{this, "fullName"};
    Slot<ListFace> _face{this, "face"};
    Slot<ToastDisplay> _toast{this, "toast"};

    Inject<AccountLinkService> _accounts;
    Inject<AccountSettingsService> _accountSettings;
    Inject<AppInfoList> _apps;
    Inject<Choices> _choices;
    Inject<ClientSettingsService> _clientSettings;
    Inject<Device> _device;
    Inject<OnboardingService> _onboarding;
    Inject<PlayerProfileService> _profiles;
    Inject<SocialTexts> _texts;
    // As last shown. ChooseName compares with it and changes it only once a new choice is saved.
    PlayerProfileDetails _profile;
    std::string _proposedName;  // the game's, while none of those listed gives it
};

// How the player calls a friend, and the end of a friendship.
class FriendProfileSettingGuiController : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& friendId) override;

private:
    Task<> Load();
    // Used twice per visit, first with the cached profile and then with the fresh one.
    void ShowProfile(const PlayerProfileDetails& profile);
    Task<> ChangeNickname();
    Task<> RemoveFriend();

    Slot<Button> _backButton{this, "backButton"}, _nicknameButton{this, "nicknameButton"},
        _removeButton{this, "removeButton"};
    Slot<Label> _name{this, "name"}, _nicknameTip{this, "nicknameTip"};
    Slot<ToastDisplay> _toast{this, "toast"};

    Inject<ClientSettingsService> _clientSettings;
    Inject<CorvaneFriendService> _friends;
    Inject<PlayerProfileService> _profiles;
    Inject<SocialTexts> _texts;
    // Set first in OnOpen, since loading, renaming and removing all use it.
    std::string _friendId;
    // Supplies the nickname to start editing from, and the name in the question before removal.
    PlayerProfileDetails _profile;
};

}  // namespace Orvex
