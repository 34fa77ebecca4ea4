/*
 * Runs two settings screens: one for the player's own profile and one for a friend's. The first
 * loads its data from five services, shows it together, and then saves each toggle, name choice or
 * login separately. The second shows what is cached about the friend, refreshes it, and opens
 * dialogs for the nickname and for ending the friendship. Error texts come from SocialTexts, while
 * the details go to the log.
 */
#include "social/crossgame/ProfileSettings.h"

#include "app/screens/UiGenericConfirmation.h"
#include "avatar/AvatarSignals.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "services/Choices.h"
#include "social/crossgame/AccountLinkService.h"
#include "social/crossgame/AppLinkManager.h"
#include "social/crossgame/CorvaneFriendService.h"
#include "social/crossgame/CorvaneProfile.h"
#include "social/crossgame/FullNameInput.h"
#include "social/crossgame/PlayerProfileService.h"
#include "social/crossgame/SocialRow.h"
#include "social/crossgame/SocialTexts.h"
#include "social/crossgame/SubmitDialog.h"
#include "social/onboarding/OnboardingService.h"

namespace Orvex {

using Corvane::Platform::Protos::SocialSettings;
using Features = Corvane::Platform::Protos::SocialClientFeatures::CrossGameSocialClientSettingsProto;

static const ShownBy<MyProfileSettingGuiController> kMyRow{kMyProfileSetting};
static const ShownBy<FriendProfileSettingGuiController> kFriendRow{kFriendProfileSetting};

void MyProfileSettingGuiController::OnCreate() {
    OnTap(_backButton, &MyProfileSettingGuiController::Leave);
    OnTap(_helpButton, [this] { _device->OpenUrl(GetSafeUrl(_apps->ThisGame().HelpArticleLink)); });
    OnTap(_fullNameButton, &MyProfileSettingGuiController::ChangeFullName);
    _helpButton->Show(!_apps->ThisGame().HelpArticleLink.empty());
    // Stays hidden until the first Load succeeds, which is also how Load can tell a first visit
    // from a refresh.
    _content->Hide();
}

void MyProfileSettingGuiController::ShowError(std::string_view key) {
    _toast->ShowToastFailure(_texts->Text(key));
}

Task<> MyProfileSettingGuiController::Load() {
    // When content is already on display, it stays there during the refresh instead of giving way
    // to the loading face.
    if (!_content->Host().Active()) _face->ShowLoading();
    // All five requests are started before the first wait, so that they run side by side instead
    // of one after the other.
    auto askingProfile = _profiles->GetPlayerProfile();
    auto askingSettings = _clientSettings->GetClientSettings();
    auto askingConsents = _accountSettings->GetAccountSettings();
    auto askingTutorials = _onboarding->GetCompletedTutorials();
    auto askingLogins = _accounts->GetLinkedLogins();
    const auto profile = co_await askingProfile;
    const auto settings = co_await askingSettings;
    const auto consents = co_await askingConsents;
    const auto tutorials = co_await askingTutorials;
    const std::string loginError = co_await askingLogins;
    // The logins are not among these: without them the rest is still useful, so their failure only
    // hides their group and shows a toast further down.
    if (!profile || !settings || !consents || !tutorials) {
        Log::Error(profile.Error() + settings.Error() + consents.Error() + tutorials.Error());
        co_return _face->ShowFailed([this] { Load(); }, "get_privacy_settings_error_message");
    }
    ShowNames(*profile);
    // The boolean is what the toggle shows while the player hasn't decided: off for the online
    // status and the contact list, on for the last played date and the codename.
    ShowConsent(_online, consents->online_status_consent(), false, &Settings::set_online_status_consent);
    ShowConsent(_lastPlayed, consents->last_played_date_consent(), true,
                &Settings::set_last_played_date_consent);
    ShowConsent(_codeName, consents->codename_consent(), true, &Settings::set_codename_consent);
    ShowConsent(_abiVisibility, consents->contact_list_consent(), false, &Settings::set_contact_list_consent);
    const bool takesContacts = settings->Allows(Features::ADDRESS_BOOK_IMPORT);
    _codeName->Show(settings->IsCodeNameSettingEnabled);
    // Needs both the feature and the finished tutorial about being found through address books.
    _abiVisibility->Show(takesContacts &&
                         std::ranges::count(*tutorials, SocialSettings::ADDRESS_BOOK_DISCOVERABILITY));
    _fullNameGroup->Show(takesContacts && !consents->full_name().empty());
    _fullName->SetText(consents->full_name());
    _loginsGroup->Show(loginError.empty());
    if (loginError.empty())
        ShowLogins();
    else
        ShowError(loginError);
    _face->Hide();
    _content->Show();
}

// --- The game whose name stands on the profile

void MyProfileSettingGuiController::ShowNames(const PlayerProfileDetails& profile) {
    // Copied first, because `named` will point into _profile and not into the parameter.
    _profile = profile;
    // The cached settings are dereferenced unchecked, so this must not run before they are there.
    // Load gets here only after its request for them succeeded.
    const ProfileApps apps{*_apps, *_clientSettings->CachedClientSettings()};
    const auto named = apps.Played(_profile);
    const bool isKnown = std::ranges::count(named, _profile.AppOfName, &AppPlayerDetails::AppKey) > 0;
    // When the name's game isn't among those listed, the first one listed is proposed and marked,
    // and Leave saves it. With A and B listed and no game set, A is proposed; with B set, nothing
    // is. This also happens with a single game, although the group is then hidden.
    _proposedName = isKnown || named.empty() ? "" : named[0]->AppKey;
    _namesGroup->Show(named.size() > 1);
    _names->Show<SocialRow>(named.size(), [&](SocialRow& row, size_t i) {
        // Find gives no null here, since Played has already dropped the games it doesn't find.
        const AppInfo& app = *apps.Find(named[i]->AppKey);
        row.Show(app.GameImage, named[i]->Codename, _texts->Text(app.GameTitleKey));
        row.ShowPicked(app.AppKey == (isKnown ? _profile.AppOfName : _proposedName));
        // The key is copied into the handler, because `named` is gone by the time of a tap.
        row.face->Clicked.Add(*this, [this, key = app.AppKey] { ChooseName(key); });
    });
}

Task<> MyProfileSettingGuiController::ChooseName(std::string appKey) {
    if (appKey == _profile.AppOfName) co_return;
    // Otherwise Leave would send the proposed game as a newer choice than the one picked here.
    _proposedName.clear();  // also for who leaves before it is saved
    const std::string failure = co_await _profiles->UpdateAppKeyOfName(appKey);
    if (!failure.empty()) co_return ShowError("update_profile_error_message");
    // Works on a copy, so that _profile changes only after the save. ShowNames then takes it over,
    // moves the mark and works out the proposal again.
    PlayerProfileDetails changed = _profile;
    changed.AppOfName = appKey;
    ShowNames(changed);
}

// The profile gets the name that is marked here.
void MyProfileSettingGuiController::Leave() {
    // Not waited for: the screen closes at once, and a failure shows up only in the log.
    if (!_proposedName.empty()) _profiles->UpdateAppKeyOfName(_proposedName);
    GoBack();
}

// --- What others see

void MyProfileSettingGuiController::ShowConsent(Slot<ToggleSettingWidget>& toggle, ConsentStatus now,
                                                bool valueIfUnset, Consent write) {
    // `write` is the setter for this consent, so one function serves all four toggles. The widget
    // calls back with the new state and gets to know whether it was saved.
    toggle->SetUp(HasOptedIn(now, valueIfUnset), [this, write, what = toggle->Host().Name()](bool on) {
        return SaveConsent(what, write, on);
    });
}

Task<bool> MyProfileSettingGuiController::SaveConsent(std::string what, Consent write, bool on) {
    // Starts empty and gets just the one consent that changed, so the other toggles' values aren't
    // sent along.
    Settings changes;
    (changes.*write)(ToConsentStatus(on));
    const auto send = [&settings = *_accountSettings, changes] {
        return settings.SetAccountSettings(changes);
    };
    // The toggle's name is part of the name of the choice, which keeps the different consents
    // apart in Choices.
    const auto reply = co_await _choices->Send("consent " + what, send);
    // Two things can go wrong: no usable reply comes, or one comes that carries a refusal. The log
    // line below takes its text from whichever it was.
    const bool isSaved = reply && reply->result() == reply->SUCCESS;
    if (!isSaved) {
        Log::Error("could not set opt in status: " + (reply ? RefusalOf(*reply) : reply.Error()));
        ShowError("set_privacy_settings_error_message");
    }
    co_return isSaved;
}

Task<> MyProfileSettingGuiController::ChangeFullName() {
    const auto name = co_await AskForFullName(*this, true);
    // Without a name from the dialog, the label keeps what it shows.
    if (name) _fullName->SetText(*name);
}

// --- Ways to sign in

void MyProfileSettingGuiController::ShowLogins() {
    // Draws from the cached logins without asking the server, so Link can call it again after each
    // attempt.
    const auto providers = _accounts->Providers();
    const auto& linked = _accounts->CachedLoginDetails();
    _logins->Show<ToggleSettingWidget>(providers.size(), [&](ToggleSettingWidget& toggle, size_t i) {
        const std::string id = providers[i].id;
        const auto login = linked.find(id);
        const bool isLinked = login != linked.end();
        toggle.Host().SetName(id + "Login");
        std::string status = _texts->Text(isLinked ? "link_account_linked" : "link_account_not_linked");
        // A linked login with a known detail such as "player1" reads "linked · player1" in the
        // second line, with the translated word in front; without one, the word stands alone.
        if (isLinked && !login->second.empty()) status += " · " + login->second;
        toggle.SetText(providers[i].name + ("\n<size=34>" + status + "</size>"));
        toggle.SetUp(isLinked, [this, id](bool on) { return Link(id, on); });
    });
}

// Links or unlinks a login, and answers whether the provider is now in the state that was asked
// for. Unlinking has two hurdles first: the account service must allow it, and the player must
// confirm it.
Task<bool> MyProfileSettingGuiController::Link(std::string provider, bool on) {
    if (!on && !_accounts->AllowUnlinkLogin(provider)) {
        ShowError("remove_current_provider_error_message");
        co_return false;
    }
    if (!on) {
        const bool isSure = co_await Confirm(*this, _texts->Text("corvane_profile_unlink_account_title"),
                                             _texts->Text("corvane_profile_unlink_account_description"),
                                             _texts->Text("corvane_profile_unlink_account_confirm"),
                                             _texts->Text("corvane_profile_cancel"));
        if (!isSure) co_return false;
    }
    auto changing = on ? _accounts->AddLinkedLogin(provider) : _accounts->RemoveLinkedLogin(provider);
    const std::string error = co_await changing;
    if (!error.empty()) ShowError(error);
    // Redrawn after failures too, so the rows match the cached logins either way.
    ShowLogins();
    // The cache decides, not the error text. After unlinking, a provider that is gone gives false
    // == false, which is a success.
    co_return _accounts->CachedLoginDetails().contains(provider) == on;
}

// --- A friend's

void FriendProfileSettingGuiController::OnCreate() {
    OnTap(_backButton, &FriendProfileSettingGuiController::GoBack);
    OnTap(_nicknameButton, &FriendProfileSettingGuiController::ChangeNickname);
    OnTap(_removeButton, &FriendProfileSettingGuiController::RemoveFriend);
}

void FriendProfileSettingGuiController::OnOpen(const std::string& friendId) {
    _friendId = friendId;
    const auto& settings = _clientSettings->CachedClientSettings();
    // While the settings aren't known, nicknames are taken as allowed. This must come before
    // ShowProfile, which looks at whether the button is active.
    _nicknameButton->Show(!settings || settings->Allows(Features::NICKNAME));
    _nicknameTip->Show(_nicknameButton->Host().Active());
    // Shows the last known profile at once, or an empty one on the first visit, until Load brings
    // the current one.
    ShowProfile(_profiles->CachedFriendProfile(friendId));
    Load();
}

void FriendProfileSettingGuiController::ShowProfile(const PlayerProfileDetails& profile) {
    _profile = profile;
    // A nickname is shown, in quotes, only where the player could also change it; otherwise the
    // friend's own name stands there.
    const bool hasNickname = !profile.Nickname.empty() && _nicknameButton->Host().Active();
    _name->SetText(!hasNickname ? profile.Name : "\"" + profile.Nickname + "\"");
}

Task<> FriendProfileSettingGuiController::Load() {
    const auto profile = co_await _profiles->GetFriendProfile(_friendId);
    // What is already on the screen stays, and only a toast tells of the failure.
    if (!profile) co_return _toast->ShowToastFailure(_texts->Text("corvane_profile_generic_error_message"));
    ShowProfile(*profile);
}

Task<> FriendProfileSettingGuiController::ChangeNickname() {
    SubmitDialog::Question question{.title = "corvane_friend_nickname_title",
                                    .description = "corvane_friend_nickname_tip",
                                    .yes = "corvane_profile_ok",
                                    .no = "corvane_profile_cancel",
                                    .limit = 12,
                                    .text = _profile.Nickname};
    // An empty answer means that it is saved. The server's reason goes to the log, and the player
    // gets a translated text instead.
    question.send = [this](std::string nickname) -> Task<std::string> {
        const std::string failure = co_await _friends->SetFriendNickname(_friendId, nickname);
        if (!failure.empty()) Log::Error(failure);
        co_return failure.empty() ? "" : _texts->Text("set_friend_nickname_error_message");
    };
    const auto saved = co_await Ask<SubmitDialog>(*this, std::move(question));
    // Fetched again rather than patched, so that the label, _profile and the service's cached copy
    // agree.
    if (saved) co_await Load();
}

Task<> FriendProfileSettingGuiController::RemoveFriend() {
    const auto& settings = _clientSettings->CachedClientSettings();
    // Unknown settings count as a shared friend graph, so the tip is rather shown than left out.
    const bool endsEverywhere = !settings || settings->Allows(Features::SHARED_FRIEND_GRAPH);
    const std::string tip = endsEverywhere ? _texts->Text("unfriend_corvane_friend_tip") : "";
    SubmitDialog::Question question{.title = _texts->Format("unfriend_corvane_friend_title", _profile.Name),
                                    .description = tip,
                                    .yes = "unfriend_corvane_friend_confirm_button",
                                    .no = "corvane_profile_no"};
    // The dialog passes its text along, but there is none to ask for here, so it is ignored.
    question.send = [this](std::string) -> Task<std::string> {
        const std::string failure = co_await _friends->RemoveFriend(_friendId);
        if (!failure.empty()) Log::Error(failure);
        co_return failure.empty() ? "" : _texts->Text("remove_friend_error_message");
    };
    const auto isGone = co_await Ask<SubmitDialog>(*this, std::move(question));
    // Backing out of the dialog leaves the friend and the open screens as they are.
    if (!isGone) co_return;
    // These were about a friend.
    for (const ScreenId<> behind : {ScreenId<>(kFriendCorvaneProfile), ScreenId<>(kPlayerInfo)})
        Fire(CloseScreenSignal{behind});
    GoBack();
}

}  // namespace Orvex
