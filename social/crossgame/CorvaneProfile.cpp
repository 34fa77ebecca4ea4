/*
 * Shows a profile screen for the player or for a friend, told apart by whether _friendId is empty.
 * OnOpen sets the id and calls Refresh, which runs LoadMine or LoadFriend; these ask several
 * services at once and fill the screen only after all have answered. Both go through ShowPlayer,
 * ShowPlayed and ShowPreviews, and the lists are built by ShowApps. _invited holds the app keys
 * behind the invitation list, refilled by a load and used by Dismiss. Invite and Dismiss tell the
 * server something and then call Refresh, so the lists follow what the services say.
 */
#include "social/crossgame/CorvaneProfile.h"

#include "app/screens/UiGenericConfirmation.h"
#include "avatar/ProfileTextureGenerator.h"
#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/social/Social.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "runtime/Epoch.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"
#include "social/crossgame/AccountSettingsService.h"
#include "social/crossgame/AppLinkManager.h"
#include "social/crossgame/CorvaneFriendService.h"
#include "social/crossgame/GameInviteService.h"
#include "social/crossgame/PlayerProfileService.h"
#include "social/crossgame/ProfileSettings.h"
#include "social/crossgame/SocialTexts.h"

namespace Orvex {

using Corvane::Platform::Protos::UpdateIncomingGameInviteRequest;
using Features = Corvane::Platform::Protos::SocialClientFeatures::CrossGameSocialClientSettingsProto;

static const ShownBy<CorvaneProfile> kMyRow{kMyCorvaneProfile}, kFriendRow{kFriendCorvaneProfile};

void CorvaneProfile::OnCreate() {
    OnTap(_backButton, &CorvaneProfile::GoBack);
    OnTap(_dismissButton, &CorvaneProfile::Dismiss);
    OnTap(_settingsButton, [this] {
        if (_friendId.empty())
            Open(kMyProfileSetting);
        else
            Open(kFriendProfileSetting, _friendId);
    });
    // Refresh takes hidden details to mean that nothing has been loaded yet.
    _details->Hide();
    _portraits = Host().Create<ProfileTextureGenerator>();
}

void CorvaneProfile::OnOpen(const std::string& friendId) {
    // Another player's details mustn't stay in sight while loading, so a changed id hides them.
    // Opening the same id again keeps them, and Refresh then updates them in place.
    if (std::exchange(_friendId, friendId) != friendId) _details->Hide();
    const bool isMine = friendId.empty();
    _title->SetTextKey(isMine ? "my_corvane_profile_title" : "friend_corvane_profile_title");
    _playedTitle->SetTextKey(isMine ? "my_corvane_profile_games" : "friend_corvane_profile_games");
    Refresh();
}

Task<> CorvaneProfile::Refresh() {
    const bool isNew = !_details->Host().Active();
    if (isNew) _face->ShowLoading();
    _settingsButton->SetInteractable(!isNew);  // which go on with what is known here
    auto loading = _friendId.empty() ? LoadMine() : LoadFriend();
    const std::string failure = co_await loading;
    if (!failure.empty()) Log::Error(failure);
    // Only a first load puts the failure on the screen, with a way to try again. When details
    // already show, a failed refresh is just logged and they stay as they were, since both loads
    // return their errors before they touch the screen.
    if (!failure.empty() && isNew) co_return _face->ShowFailed([this] { Refresh(); });
    _face->Hide();
    _details->Show();
    _settingsButton->SetInteractable(true);
}

Task<std::string> CorvaneProfile::LoadMine() {
    // All four requests are started before the first is awaited, so they overlap instead of adding
    // up their waiting times.
    auto askingProfile = _profiles->GetPlayerProfile();
    auto askingSettings = _clientSettings->GetClientSettings();
    auto askingConsents = _accountSettings->GetAccountSettings();
    auto askingInvites = _gameInvites->GetGameInvites();
    const auto profile = co_await askingProfile;
    const auto settings = co_await askingSettings;
    const auto consents = co_await askingConsents;
    const auto invites = co_await askingInvites;
    // The joined text is empty only when all four succeeded, and the code below relies on that
    // when it dereferences them.
    const std::string error = profile.Error() + settings.Error() + consents.Error() + invites.Error();
    if (!error.empty()) co_return error;
    if (!settings->Allows(Features::CORVANE_PROFILE)) co_return "Profile not supported on game server";

    ShowPlayer(*profile, &_inventoryManager->Avatar(), _playerApi->PlayerFaction());
    const ProfileApps apps{*_apps, *settings};
    std::vector<const GameInvite*> valid;
    _invited.clear();
    for (const GameInvite& invite : *invites) {
        if (!settings->Allows(Features::GAME_INVITE_RECEIVER)) break;
        // An invitation is open when the player doesn't play the game yet and apps knows it. The
        // others are marked READ, which removes them, and don't reach the list.
        const bool isOpen = !profile->Plays(invite.AppKey) && apps.Find(invite.AppKey);
        _gameInvites->UpdateGameInvite(invite.AppKey, isOpen ? UpdateIncomingGameInviteRequest::SEEN
                                                             : UpdateIncomingGameInviteRequest::READ);
        if (!isOpen) continue;
        // Added before the names are checked, so an invitation without names is left out of the
        // list but still marked by Dismiss.
        _invited.push_back(invite.AppKey);
        if (invite.FriendUsernames.empty())
            Log::Error("Missing usernames in invite.");
        else
            valid.push_back(&invite);
    }
    _invitesTitle->SetTextKey("corvane_game_invites_title");
    ShowApps(_invites, _invitesGroup, valid, [&](SocialRow& row, const GameInvite& invite) {
        static constexpr std::string_view kTexts[] = {
            "corvane_game_invite_one_friend", "corvane_game_invite_two_friends",
            "corvane_game_invite_three_friends", "corvane_game_invite_multiple_friends"};
        const AppInfo& app = *apps.Find(invite.AppKey);
        row.Show(app.GameImage, _texts->Text(app.GameTitleKey),
                 _texts->FormatNames(kTexts, invite.FriendUsernames) + "\n" +
                     _texts->Text(app.GameDescriptionKey));
        // invite still holds the state from before the SEEN update above, so a new invitation gets
        // its mark this time.
        row.unseen->Show(!invite.IsSeen);
        if (!_links->LinkOf(app).empty()) row.ShowChip(_texts->Text(_links->TapPrompt()));
        Lead(row, app);
    });
    ShowPlayed(apps, *profile, HasOptedIn(consents->codename_consent(), true),
               HasOptedIn(consents->last_played_date_consent(), true), "");
    ShowPreviews(apps.Previews({&*profile}, _invited));
    co_return "";
}

Task<std::string> CorvaneProfile::LoadFriend() {
    auto askingTheirs = _profiles->GetFriendProfile(_friendId);
    auto askingMine = _profiles->GetPlayerProfile();
    auto askingSettings = _clientSettings->GetClientSettings();
    auto askingStatus = _friendService->GetFriendStatus(_friendId);
    const auto theirs = co_await askingTheirs;
    const auto mine = co_await askingMine;
    const auto settings = co_await askingSettings;
    const auto status = co_await askingStatus;
    const std::string error = theirs.Error() + mine.Error() + settings.Error() + status.Error();
    if (!error.empty()) co_return error;
    if (!settings->Allows(Features::CORVANE_PROFILE)) co_return "Profile not supported";

    _friendName = theirs->Name;
    ShowPlayer(*theirs, status->Here.avatar.get(), status->Here.faction);
    // Narrows what ShowPlayer just did, so it has to come after it: a nickname also needs the
    // feature to be on.
    _nickname->Show(!theirs->Nickname.empty() && settings->Allows(Features::NICKNAME));
    const ProfileApps apps{*_apps, *settings};
    std::vector<std::string> asked = status->SentInvites;
    asked.insert(asked.end(), status->DismissedSendInvites.begin(), status->DismissedSendInvites.end());
    auto offers = apps.ToSend(*mine, *theirs, asked);
    // Cleared before _invited is filled, so Dismiss has no keys to send when the feature is off.
    if (!settings->Allows(Features::GAME_INVITE_SENDER)) offers.clear();
    _invited.clear();
    for (const AppInfo* app : offers) _invited.push_back(app->AppKey);
    _invitesTitle->SetText(_texts->Format("send_corvane_game_invites_title", _friendName));
    ShowApps(_invites, _invitesGroup, offers, [this](SocialRow& row, const AppInfo& app) {
        const std::string title = _texts->Text(app.GameTitleKey);
        row.Show(app.GameImage, title,
                 _texts->Format("send_corvane_game_invite_description", _friendName, title));
        row.inviteButton->Show();
        row.inviteButton->Clicked.Add(*this, [this, &app, row = Ref<SocialRow>(row)] {
            // One invitation at a time for the whole list: a tap on another row does nothing while
            // one is running.
            if (!_inviting.Running()) _inviting = Invite(app, row);
        });
    });
    // The game they are in is passed on only if the friend is online and the feature allows it to
    // be told.
    const bool showsOnline = status->IsOnline && settings->Allows(Features::ONLINE_STATUS);
    ShowPlayed(apps, *theirs, !theirs->IsShowCodeNamesDisabled, !theirs->IsLastPlayedDisabled,
               showsOnline ? status->LastAppPlayed : "");
    ShowPreviews(apps.Previews({&*theirs, &*mine}));
    co_return "";
}

void CorvaneProfile::ShowPlayer(const PlayerProfileDetails& profile, const Inventory::AvatarProto* avatar,
                                Faction::FactionColor faction) {
    _name->SetText(profile.Name);
    _nickname->SetText("\"" + profile.Nickname + "\"");
    _nickname->Show(!profile.Nickname.empty());
    _distance->SetText(_texts->FormatBig(int64_t(profile.DistanceWalked)) + " KM");
    // Epoch seconds become milliseconds to match YearJoinedMs: 1700000000 gives 1700000000000. A
    // join date of 0 or less falls back to now, so the current year shows.
    const int64_t now = Utils::Epoch::CurrentLong() * 1000;
    _since->SetText(
        _texts->MsToCulturalString(profile.YearJoinedMs > 0 ? profile.YearJoinedMs : now, "yyyy"));
    _portraits->SetProfileImage(*_portrait, avatar ? *avatar : Inventory::AvatarProto::default_instance(),
                                faction);
    _letter->SetText(avatar ? "" : FirstLetter(profile.Name));
}

// The items are dereferenced before fill gets them, so they have to be non-null pointers.
template <class Items, class F>
void CorvaneProfile::ShowApps(Slot<Column>& list, Slot<Element>& group, const Items& items, F fill) {
    group->Show(!items.empty());
    list->Show<SocialRow>(items.size(), [&](SocialRow& row, size_t i) { fill(row, *items[i]); });
}

void CorvaneProfile::ShowPlayed(const ProfileApps& apps, const PlayerProfileDetails& profile, bool showsNames,
                                bool showsDays, std::string_view playsNow) {
    ShowApps(_played, _playedGroup, apps.Played(profile),
             [&](SocialRow& row, const AppPlayerDetails& played) {
                 const AppInfo& app = *apps.Find(played.AppKey);
                 const std::string title = _texts->Text(app.GameTitleKey);
                 const bool isThere = played.AppKey == playsNow;
                 // Playing now comes before showsDays, so it shows even where the days are hidden.
                 const std::string when = isThere     ? _texts->Text("playing_now")
                                          : showsDays ? _texts->Text(KeyForLastPlayed(played.LastPlayed))
                                                      : "";
                 // With names shown, codename Ash and title Quest give Ash above and Quest, a dot
                 // and the time below; the dot goes if there is no time. Without names the title
                 // moves up and only the time is left below.
                 row.Show(app.GameImage, showsNames ? played.Codename : title,
                          (showsNames ? title : "") + (showsNames && !when.empty() ? " · " : "") + when);
                 row.ShowChip(_texts->Format("corvane_profile_level", played.Level));
                 row.online->Show(isThere);
                 Lead(row, app);
             });
}

void CorvaneProfile::ShowPreviews(const std::vector<const AppInfo*>& apps) {
    ShowApps(_previews, _previewsGroup, apps, [this](SocialRow& row, const AppInfo& app) {
        row.Show(app.GameImage, _texts->Text(app.GameTitleKey), _texts->Text(app.GameDescriptionKey));
        Lead(row, app);
    });
}

void CorvaneProfile::Lead(SocialRow& row, const AppInfo& app) {
    if (_links->LinkOf(app).empty()) return;
    row.next->Show();
    row.face->Clicked.Add(*this, [this, &app] { _links->OnClickAppLink(app); });
}

Task<> CorvaneProfile::Invite(const AppInfo& app, Ref<SocialRow> row) {
    // Locked only while sending; it opens again before the outcome is checked, so a failed
    // invitation can be retried.
    row->inviteButton->SetInteractable(false);
    const std::string failure = co_await _friendService->SendGameInvite(app.AppKey, _friendId);
    row->inviteButton->SetInteractable(true);
    if (!failure.empty()) {
        Log::Error(failure);
        co_return _toast->ShowToastFailure(_texts->Text("send_corvane_game_invite_error"));
    }
    co_await Fade(row->Host().GetOrAdd<CanvasGroup>(), 0, 0.25f);
    // Started without waiting, so the confirmation comes up while the lists reload.
    Refresh();
    GenericConfirmationSignal sent{
        .DescriptionText =
            _texts->Format("confirm_corvane_game_invite", _friendName, _texts->Text(app.GameTitleKey)),
        .PrimaryButtonText = _texts->Text("corvane_profile_ok")};
    co_await Ask<UiGenericConfirmation>(*this, std::move(sent));
}

// Received ones are gone then; a friend isn't asked about these again.
Task<> CorvaneProfile::Dismiss() {
    auto& group = _invitesGroup->Host().GetOrAdd<CanvasGroup>();
    co_await Fade(group, 0, 0.25f);
    // Taking the keys out of _invited first keeps the loop on its own list, since a load that runs
    // between the awaits clears and refills the member.
    if (_friendId.empty())
        for (const std::string& appKey : std::exchange(_invited, {}))
            co_await _gameInvites->UpdateGameInvite(appKey, UpdateIncomingGameInviteRequest::READ);
    else
        co_await _friendService->DismissSendInvites(_invited, _friendId);
    co_await Refresh();
    // Only after the reload, or the old list would flash up again before it is replaced.
    group.SetAlpha(1);
}

}  // namespace Orvex
