/*
 * Runs the login from the first check to the open world as a chain of steps. Run calls LogIn,
 * which goes through kSteps in order; a step returns LoggingIn to go on, and another state ends
 * the try. GoOnFrom then shows the notice for that state and waits for the player's choice, after
 * which Run starts again at the first step. The steps share members such as the flow, the chosen
 * option and the pending responses, some of which outlive a try. Taps reach the waiting code
 * through _tapped, and Show decides which part of the screen is seen.
 */
#include "app/login/LoginManager.h"

#include "app/localization/LocalizationManager.h"
#include "app/login/AcceptTOSPrivacyUi.h"
#include "app/login/IWorldViewFactory.h"
#include "app/login/LocationCheck.h"
#include "app/login/VersionCheckService.h"
#include "app/settings/Links.h"
#include "app/startup/Scenes.h"
#include "app/support/HelpDeskManager.h"
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "platform/auth/AuthService.h"
#include "platform/plugin/DeviceManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "rpc/CrashReporter.h"
#include "rpc/PingApi.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/BuildConfig.h"
#include "runtime/assets/ContentBundles.h"
#include "runtime/log/LoggerUtil.h"
#include "runtime/math/FirstOrNull.h"
#include "runtime/text/ReplaceText.h"
#include "runtime/text/Version.h"
#include "services/AssetBundleApi.h"
#include "services/NewsApi.h"
#include "services/SafetyApi.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"
#include "services/player/PlayerApi.h"
#include "services/settlements/BuildingApi.h"

namespace Orvex {

using Corvane::Platform::Auth::AuthEvent;
using Corvane::Platform::Auth::AuthProviderOptions;
using Corvane::Platform::Auth::AuthResult;
using enum UiState;
using enum LoginFlowType;

static const ShownBy<LoginManager> kRow{"Login", {.music = MusicStates::MainMenu}};
// GoOnFrom compares reasons by pointer, not by text. OpenWorld has to return this very constant,
// or the notice that offers the last season would not be found.
static constexpr const char* kSeasonOver = "The season is over. The next one is about to begin.";

// The order matters. SignIn uses the option from ChooseAccount, LoadGameData waits for the
// requests that LoadInventory has started, and CheckTerms and OpenWorld compare with the versions
// that LoadPlayer has fetched.
const LoginManager::Step LoginManager::kSteps[] = {
    &LoginManager::CheckDevice,  &LoginManager::ChooseAccount,   &LoginManager::SignIn,
    &LoginManager::LoadPlayer,   &LoginManager::DownloadContent, &LoginManager::LoadInventory,
    &LoginManager::LoadGameData, &LoginManager::FindPosition,    &LoginManager::CheckTerms,
    &LoginManager::OpenWorld,
};

// The values are indexes into kWayTexts, so both lists must keep the same order: Help is 5 and
// gives "Get help".
enum class LoginManager::Way { None, Again, OtherAccount, Store, Settings, Help, LastSeason };
static constexpr const char* kWayTexts[] = {
    "", "Try again", "Use another account", "Update", "Open settings", "Get help", "See the last season"};

// The first that fits. One without a reason is for all others, which may bring a text of their own.
struct LoginManager::Notice {
    // A state that is to lead to a notice needs an entry in kNotices, since GoOnFrom uses the
    // entry it finds without a check for null.
    UiState state;
    const char *why, *text;
    Way way, otherWay = Way::None;
};
// An entry with a reason must stand before the general one of its state, as the first match wins.
// For BetweenSeasons the general entry would otherwise hide the way to the last season.
const LoginManager::Notice LoginManager::kNotices[] = {
    {NotAuthorized, nullptr, "You could not be signed in.", Way::Again, Way::OtherAccount},
    {DeviceConfiguationError, nullptr, "You could not be signed in on this device.", Way::Help},
    {ReturningUserNoAccount, nullptr,
     "There is no account for this sign-in yet. Choose another, or start as a new player.",
     Way::OtherAccount},
    {ChildParentalPermission, nullptr, "Your parents have to allow the game first.", Way::Again,
     Way::OtherAccount},
    {BetweenSeasons, kSeasonOver, kSeasonOver, Way::Again, Way::LastSeason},
    {BetweenSeasons, nullptr, "The next season is about to begin.", Way::Again, Way::OtherAccount},
    {GeneralServerFailure, nullptr, "The game's data could not be loaded. Please try again.", Way::Again,
     Way::OtherAccount},
    {NoInternetError, nullptr, "There is no internet connection.", Way::Again},
    {NoLocationPermission, nullptr, "The game needs to know where you are. Please switch on location.",
     Way::Again, Way::Settings},
    {OutOfDate, nullptr, "A newer version is waiting for you. Please update the game.", Way::Store,
     Way::Again},
};

struct LoginManager::AuthenticationOption {
    // The button is a pointer to a member, so one constant table can serve to show the buttons, to
    // label them and to find the option that was tapped.
    const char* provider;
    Slot<Button> LoginManager::*button;
    const char *signIn, *signUp;
    bool forChildren;
};
const LoginManager::AuthenticationOption LoginManager::kOptions[] = {
    {"google", &LoginManager::_googleButton, "Sign in with Google", "Sign up with Google", false},
    {"facebook", &LoginManager::_facebookButton, "Sign in with Facebook", "Sign up with Facebook", false},
    {"super_awesome", &LoginManager::_kidsButton, "Sign in", "Sign up", true},
};

void LoginManager::OnCreate() {
    Fire(MimeoSetupSignal{});
    _versionButton->SetText(std::string("v") + BuildConfig::BUILD_VERSION_NAME);
    // The knocks on the version number are counted by LoginDetails, which opens itself.
    _versionButton->Clicked.Add(*_details, &LoginDetails::Knock);
    OnTap(_helpButton, &LoginManager::GetHelp);
    // These buttons only leave their address in _tapped. What a tap means is decided by the code
    // that waits in Tap at that moment, so only one place may wait at a time.
    for (auto* button : {&_newButton, &_returningButton, &_googleButton, &_facebookButton, &_kidsButton,
                         &_backButton, &_wayButton, &_otherWayButton})
        OnTap(*button, [this, button] { _tapped = button->Get(); });
    for (auto* field : {&_nameField, &_passwordField})
        (*field)->Changed.Add(*this, [this] {
            // A child's sign-in needs both fields, so the button goes dead again as soon as one of
            // them is emptied.
            _kidsButton->SetInteractable(!_nameField->Value().empty() && !_passwordField->Value().empty());
        });
    _kidsButton->SetInteractable(false);
    OnTap(_cancelButton, [this] { _authService->CancelPendingLogin(); });
    OnTap(_privacyButton, [this] { _device->OpenUrl(Links::PRIVACY); });
    // Not awaited: the login goes on by itself over the coming frames, after OnCreate has
    // returned.
    Run();
}

Task<> LoginManager::Run() {
    for (;;) {
        const Progress end = co_await LogIn();
        if (end.state == LoggedIn) break;
        // NewReturningChoice has no notice. It comes from a cancelled sign-in or refused terms,
        // and the next try begins without a question.
        if (end.state != NewReturningChoice) co_await GoOnFrom(end);
    }
    Close();
}

auto LoginManager::LogIn() -> Task<Progress> {
    float done = 0;
    for (const Step step : kSteps) {
        // Some steps leave another page open, such as the age gate or the download, so each step
        // begins by bringing the progress page back. This also restarts the wait for the text that
        // asks for patience.
        Show(LoggingIn);
        // The last animation may still run if a step was quick; two of them would pull the bar to
        // different values.
        _bar.Kill();
        // With ten steps the bar goes to 0 for the first, 0.1 for the second and 0.9 for the last.
        _bar = AnimateTo(*_progressBar, done++ / float(std::size(kSteps)), 0.1f, &ProgressBar::Value,
                         &ProgressBar::SetValue);
        const Progress progress = co_await (this->*step)();
        // Reports gather in _reports until the inventory is there. The check comes before the
        // return, so those of a failed step go out too.
        if (_inventory->HasInventory()) SendReports();
        if (progress.state != LoggingIn) co_return progress;
    }
    co_return LoggedIn;
}

auto LoginManager::CheckDevice() -> Task<Progress> {
    Say("Looking for a newer version...");
    // Asked first, so that a device without a network gets its own notice and doesn't wait for the
    // version check.
    if (_device->NetworkReachability() == Reachability::None) co_return NoInternetError;
    const auto result = co_await _versions->RunVersionCheck();
    // Only OutOfDate ends the try here; with any other result, even a failed check, the login goes
    // on.
    if (result == VersionCheckService::Result::OutOfDate) co_return OutOfDate;
    Say("Your game is up to date.");
    co_return LoggingIn;
}

auto LoginManager::ChooseAccount() -> Task<Progress> {
    if (_authService->CachedCredentialsExist()) {
        // A flow set earlier stays, for instance NewUser after LoadInventory has reset the player.
        if (_flow == Unassigned) _flow = ReturningUser;
        co_return LoggingIn;
    }
    auto age = DobValidationType(_settings->GetInt(PLAYERPREF_AGEGATE));
    // Only Child or Adult counts as an answer; any other stored number opens the age gate.
    if (age != DobValidationType::Child && age != DobValidationType::Adult) {
        Show(AtAgeGate);
        age = co_await _ageGate->Ask();
        _settings->SetInt(PLAYERPREF_AGEGATE, int(age));
        _settings->Save();
    }
    const bool isChild = age == DobValidationType::Child;
    // The back button belongs to no option, so _option stays null and the loop asks again.
    // _knowsFlow is cleared after each round: a flow kept from a failed sign-in spares the first
    // question once, and going back brings it up again.
    for (_option = nullptr; !_option; _knowsFlow = false) {
        if (!_knowsFlow) {
            Show(NewReturningChoice);
            _flow = co_await Tap() == _newButton.Get() ? NewUser : ReturningUser;
        }
        for (const auto& option : kOptions) {
            Button& button = *(this->*option.button);
            // Children and adults see separate sets: a child gets only the options marked
            // forChildren, an adult only the others.
            button.Show(option.forChildren == isChild);
            button.SetTextKey(_flow == NewUser ? option.signUp : option.signIn);
        }
        _kidsAccount->Show(isChild);
        _flowText->SetTextKey(_flow == NewUser ? "New player" : "Returning player");
        Show(isChild ? NotLoggedInChild : NotLoggedInAdult);
        const Button* chosen = co_await Tap();
        _option =
            FirstOrNull(kOptions, [&](const auto& option) { return (this->*option.button).Get() == chosen; });
    }
    Show(LoggingIn);
    co_return co_await CheckDevice();  // the player may have taken hours
}

void LoginManager::OnQuit() { CorvaneLabs::Orvex::LoggerUtil::Log("Quit while signing in"); }

auto LoginManager::SignIn() -> Task<Progress> {
    Say("Signing in ...");
    // After a later step has failed, the new try still has its session and needs no second
    // sign-in.
    if (_authService->IsConnected()) co_return LoggingIn;
    // Runs beside the sign-in and has to be stopped below, or the cancel button would appear in a
    // later step.
    auto offer = OfferToCancel();
    AuthResult result;
    if (_authService->CachedCredentialsExist()) {
        result = co_await _authService->LoginWithCachedCredentials();
    } else {
        AuthProviderOptions account;
        if (_option->forChildren) account = {_nameField->Value(), _passwordField->Value()};
        // Emptied only after the account has taken its copy, so the password doesn't stay on the
        // screen for the next try.
        _passwordField->SetValue("");
        result = co_await _authService->Login(_option->provider, account);
    }
    offer.Stop();
    _cancelButton->Hide();
    std::string status = "Auth: " + std::string(EnumName(result.AuthStatus));
    // A status of AccessDenied is written as "Auth: Denied".
    Utils::ReplaceAll(status, "Access", "");
    _details->Add(status);
    co_return WhyNotSignedIn(result);
}

// To whom it takes too long.
Task<> LoginManager::OfferToCancel() {
    co_await Seconds(10);
    _cancelButton->Show();
}

auto LoginManager::WhyNotSignedIn(const AuthResult& result) const -> Progress {
    using enum Corvane::Platform::Auth::SuperAwesomeFailureReason;
    if (result.AuthStatus == AuthEvent::Authorized) return LoggingIn;
    // With cached credentials a cancelled sign-in must end in a notice. NewReturningChoice would
    // lead Run straight back here, as ChooseAccount asks nothing when credentials exist, and the
    // same sign-in would start again.
    if (result.WasCanceled && !_authService->CachedCredentialsExist()) return NewReturningChoice;
    if (result.AuthStatus == AuthEvent::DeviceIncompatible) return DeviceConfiguationError;
    if (result.AuthStatus == AuthEvent::UserNotFound) return ReturningUserNoAccount;
    if (result.AuthStatus == AuthEvent::AccessDenied) return ShutOut(WarningType::AccessDenied);
    if (result.AuthStatus == AuthEvent::AccessSuspended) return ShutOut(WarningType::AccessSuspended);
    // The checks above look at the result as a whole; from here on the provider's own answer gives
    // the more exact reason.
    if (result.AuthProviderResponse == InvalidPermissions) return ChildParentalPermission;
    if (result.AuthProviderResponse == InvalidUsernamePassword)
        return {NotAuthorized, "The name or the password is wrong."};
    return NotAuthorized;
}

// Also tells why, and where to read more.
auto LoginManager::ShutOut(WarningType notice) const -> Progress {
    // A new try can end here again, so a warning that is still open is not made twice.
    if (!_warnings->Find(notice)) _warnings->Create(notice);
    return NotAuthorized;
}

auto LoginManager::LoadPlayer() -> Task<Progress> {
    Say("You are signed in.");
    static const std::string kBucket = "orvex-release-assets";
    static const std::string kBuild = std::string("AssetBundles/Android/") + BuildConfig::BUILD_VERSION_NAME +
                                      "/" + BuildConfig::BUILD_VERSION_NUMBER + "/";
    // The player and the addresses are requested before the first wait, so they load side by side
    // with the rules of the game.
    const auto player = _playerApi->GetPlayer(_flow == NewUser);
    const auto addresses = _bundles->GetAssetBundleUrls(kBucket, kBuild);
    co_await _gameMaster->RequestClientGmts();
    co_await addresses;
    co_await player;
    // Comes before the check of the rules: without a player, the reason for that is what the
    // notice has to tell.
    if (!player.Success()) co_return co_await WhyNoPlayer(player);
    SetCrashUserId(_playerApi->Player().nickname());
    TellNewsChoice(Scope());
    Report("PREFLIGHT_PLAYER_AUTH_SUCCESS");
    if (!_gameMaster->IsInitialized()) {
        Report("PREFLIGHT_GMTS_FAILED");
        co_return Progress{GeneralServerFailure, "The rules of the game could not be loaded."};
    }
    Report("PREFLIGHT_GMTS_SUCCESS");
    SignInToHelpDesk();
    // Missing addresses end the try only now, after the crash reporter and the help desk know who
    // the player is.
    co_return addresses.Success() ? LoggingIn : GeneralServerFailure;
}

// The login does not wait for it.
Task<> LoginManager::SignInToHelpDesk() {
    const auto& player = _playerApi->Player();
    // The level is set for everybody, while the rest is only for players with a help desk id.
    _helpDesk->SetLevel(player.level());
    if (player.help_desk_user_id().empty()) co_return;
    const auto logins = co_await _playerApi->GetListLoginAction();
    _helpDesk->SetIsMinor(_authService->IsMinor());
    _helpDesk->SetNickname(player.nickname());
    // The first login on the list gives the e-mail address; without one it stays empty.
    _helpDesk->Login(player.help_desk_user_id(),
                     logins->login_detail().empty() ? "" : logins->login_detail(0).email());
    Report("PREFLIGHT_HELPDESK_ACTIVATED");
}

void LoginManager::GetHelp() {
    _helpDesk->SetInAppEntryPoint({HelpDeskManager::EntryPoint::LOGGED_OUT_SIGN_IN});
    _helpDesk->LoadURL(HelpDeskManager::URL::CANT_LOGIN_FAQ, true);
}

// Somebody new, somebody unknown, or nobody plays now.
auto LoginManager::WhyNoPlayer(BasePlatformApiResponse player) -> Task<Progress> {
    const Progress notLoaded{GeneralServerFailure, "Your player could not be loaded."};
    // LoadPlayer comes here when Success() is false, which has two cases. Either the call itself
    // failed, and this block tells why, or the call went through and brought no player, which the
    // seasons below explain.
    if (player.Status() != RpcStatus::Success) {
        Report("PREFLIGHT_PLAYER_CHECK_START");
        if (player.Status() == RpcStatus::AccessDenied) {
            Report("PREFLIGHT_PLAYER_CHECK_FAIL_ACCESS_DENIED");
            co_return ShutOut(WarningType::AccessDenied);
        }
        if (player.Status() == RpcStatus::AccessSuspended) {
            Report("PREFLIGHT_PLAYER_CHECK_FAIL_ACCOUNT_SUSPENDED");
            co_return ShutOut(WarningType::AccessSuspended);
        }
        Report("PREFLIGHT_PLAYER_CHECK_FAIL_ACCOUNT_UNKNOWN_ERROR");
        co_return notLoaded;  // the server may well know them
    }
    const auto season = co_await _playerApi->GetCurrentSeason();
    // A timeout says nothing about the season, so it must not be taken for a pause between two
    // seasons.
    if (season.TimedOut()) co_return Progress{GeneralServerFailure, "Your account could not be checked."};
    // A season is running, so the account is what is missing. A returning player is sent to choose
    // another, while for a new one the player should have come, and loading has failed.
    if (season.Success()) co_return _flow == ReturningUser ? ReturningUserNoAccount : notLoaded;
    const auto next = co_await _playerApi->GetNextSeason();
    // No season now but one ahead: the notice counts down to it.
    if (next->has_next_season()) co_return BetweenSeasons;
    co_return Progress{GeneralServerFailure, "No season is running right now. Please come back later."};
}

auto LoginManager::DownloadContent() -> Task<Progress> {
    static const ContentBundles::Labels kDownloadKeys{"HQAssets", "MQAssets", "LQAssets", "WorldView"};
    static const std::string kAskedFor =
        std::string("SUPPRESS_DOWNLOAD_PROMPT_TIMESTAMP") + BuildConfig::BUILD_VERSION_NAME;
    constexpr int64_t kMostUnasked = 157'286'399;  // bytes
    Report("PREFLIGHT_DOWNLOAD_START");
    Say("Measuring the download...");
    // The size can't be measured until the catalog has told what there is.
    co_await Until([this] { return !_content->IsLoadingCatalog(); });
    const int64_t size = _content->MissingSize(kDownloadKeys);
    if (size > 0) {
        Show(AtDownloadPrompt);
        // The key contains the version name, so each version can ask once. A small download sets
        // it as well, and after that this version no longer asks.
        if (!_settings->HasKey(kAskedFor)) {
            // The limit is one byte less than 150 x 1024 x 1024, so 150.00mb is the smallest
            // download that needs a yes.
            if (size > kMostUnasked) co_await _download->Ask(size);
            Utils::SaveDate(*_settings, DateTime::Now(), kAskedFor);
        }
        // Shared with the download, which writes it while this loop reads it; the number lives as
        // long as either of them holds it.
        const auto done = std::make_shared<std::atomic<float>>(0.f);
        // What doesn't come now is downloaded when it is needed, or with the next login.
        auto download = _content->DownloadMissing(kDownloadKeys, done);
        for (; !download.Done(); co_await NextFrame()) _download->ShowProgress(size, *done);
        const bool isThere = download.Take();
        // The last value written may lie below 1, and the details should show the full size after
        // a success.
        if (isThere) *done = 1;
        _details->Add("DL: " + FormatByteSize(size, *done, true) + " / " + FormatByteSize(size, 1, true));
        if (isThere) {
            _download->ShowProgress(size, 1);
            // Leaves time to read that the download is complete before the next step changes the
            // page.
            co_await Seconds(0.5);
        } else {
            _details->Add("Manifest: fail");
        }
    }
    Report("PREFLIGHT_DOWNLOAD_END");
    // Also after a failed download, which only leaves a line in the details.
    co_return LoggingIn;
}

auto LoginManager::LoadInventory() -> Task<Progress> {
    Say("Your player is ready.");
    Say("Packing your backpack...");
    for (const char* step : {"PREFLIGHT_PLAYER_CHECK_START", "PREFLIGHT_PLAYER_CHECK_SUCCESS",
                             "PREFLIGHT_GMTS_START", "PREFLIGHT_INVENTORY_START"})
        Report(step);
    // Started but not awaited yet, so that the requests below run at the same time.
    auto inventory = _inventory->RequestInventoryAndPoiCollection(true);
    Container& scope = Scope();
    // Only started here; LoadGameData waits for them and judges them. A new try replaces the whole
    // list, so old responses don't count again.
    _gameData = {scope.Get<PingApi>().GetServerTime(),       _playerApi->GetLevelRewards(),
                 scope.Get<CardApi>().GetAllCards(),         scope.Get<PurchaseApi>().GetStoreItems(),
                 scope.Get<CurrencyApi>().GetAllNpcs(),      scope.Get<CurrencyApi>().GetNpcTrades(),
                 scope.Get<BuildingApi>().GetAllBuildings(), _inventoryApi->GetAllQuests(),
                 scope.Get<NewsApi>().GetAllNewsPosts(),     scope.Get<HarvestApi>().GetAllLootPackages(),
                 _safety->GetOutstandingWarnings()};
    // The current season must stay first, as LoadGameData looks at _seasons[0].
    _seasons = {_playerApi->GetCurrentSeason(), _playerApi->GetNextSeason(), _playerApi->GetPreviousSeason()};

    bool isThere = co_await inventory;
    // Together with the request above this makes three tries at most.
    for (int tries = 1; tries < 3 && !isThere; ++tries)
        isThere = co_await _inventory->RequestInventoryAndPoiCollection(true);
    if (!isThere) co_return GeneralServerFailure;
    Report("PREFLIGHT_INVENTORY_SUCCESS");
    // Either of the two steps shows that the opening is done; the reset below is only for players
    // who have neither.
    if (HasCompleted("INTRO_TUTORIAL_V2") || HasCompleted("V3_MAIN_QUEST_STEP_CORE_FTUE"))
        co_return LoggingIn;

    // Who has not got through the opening begins it anew.
    _flow = NewUser;
    Report("PREFLIGHT_INVENTORY_FORCE_RESET");
    const auto reset = co_await _playerApi->ResetPlayer();
    if (!reset.Success()) {
        Report("PREFLIGHT_INVENTORY_FORCE_RESET_FAILED");
        co_return GeneralServerFailure;
    }
    // What was loaded before the reset describes the old player, so both the inventory and the
    // player are fetched again, and both have to come.
    isThere = co_await _inventory->RequestInventoryAndPoiCollection(true);
    const auto player = co_await _playerApi->GetPlayer();  // has no faction any more
    co_return isThere&& player.Success() ? LoggingIn : GeneralServerFailure;
}

auto LoginManager::LoadGameData() -> Task<Progress> {
    Report("PREFLIGHT_GAME_DATA_START");
    const auto isThere = [](const auto& responses) {
        // Finished means no longer in progress; a failed response counts too, or one failure would
        // hold up the login for good.
        return std::ranges::none_of(responses, &BasePlatformApiResponse::InProgress);
    };
    co_await Until([&] { return isThere(_gameData) && isThere(_seasons); });
    for (const auto* responses : {&_gameData, &_seasons})
        for (const auto& response : *responses)
            _details->Add(response.Label() + (response.Success() ? ": ok" : ": fail"));
    // All the game data has to be there, but of the seasons only a timeout of the current one
    // matters. A failed next or previous season is just noted in the details.
    const bool good =
        std::ranges::all_of(_gameData, &BasePlatformApiResponse::Success) && !_seasons[0].TimedOut();
    Report(good ? "PREFLIGHT_GAME_DATA_SUCCESS" : "PREFLIGHT_GAME_DATA_FAILED");
    co_return good ? LoggingIn : GeneralServerFailure;
}

// Only for those who see the map: a newcomer is asked later.
auto LoginManager::FindPosition() -> Task<Progress> {
    // Skipped only if both are missing: the finished introduction and the feature that shows the
    // map.
    if (!HasCompleted("INTRO_TUTORIAL_V2") &&
        !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW))
        co_return LoggingIn;
    const auto isKnown = [this] {
        using namespace Corvane::Platform::Mimeo;
        const Location place = _deviceManager->CurrentLocation();
        // A running provider is not enough: the position must be measured or interpolated, so a
        // place of any other type keeps the login waiting.
        return place.ProviderStatus == ProviderStatus::Running &&
               (place.LocationType == LocationType::Measured ||
                place.LocationType == LocationType::Interpolated);
    };
    Report("PREFLIGHT_LOCATION_START");
    Say("Looking where you are ...");
    const auto status = co_await CheckLocationService(*_device);
    // The notice for this state offers the settings, and OnFocus starts the new try when the
    // player comes back.
    if (status != LocationServiceStatus::Running) co_return NoLocationPermission;
    co_await Until(isKnown);
    _details->Add("GPS: ok");
    Report("PREFLIGHT_LOCATION_SUCCESS");
    co_return LoggingIn;
}

auto LoginManager::CheckTerms() -> Task<Progress> {
    Report("PREFLIGHT_PRIV_TOS_CHECK_START");
    Say("Checking the terms of service...");
    // Without arguments it is used to read which versions were accepted; with them, further down,
    // it saves the new ones.
    const auto accepted = co_await _safety->GetOrUpdateTermsOfService();
    if (!accepted.Success()) {
        Report("PREFLIGHT_PRIV_TOS_CHECK_FAILED_NO_RESPONSE");
        co_return Progress{GeneralServerFailure, "The terms could not be loaded."};
    }
    const std::string &terms = accepted->terms_of_service_version(),
                      &privacy = accepted->privacy_policy_version();
    // Compared as plain text and only for equality, so any difference asks again. If only the
    // privacy policy differs, only that part is shown.
    const bool isTosAccepted = terms == _gameMaster->TermsOfServiceVersion();
    const bool isPrivacyAccepted = privacy == _gameMaster->PrivacyPolicyVersion();
    if (isTosAccepted && isPrivacyAccepted) {
        Report("PREFLIGHT_PRIV_TOS_CHECK_SUCCESS");
        Say("Terms accepted.");
        co_return LoggingIn;
    }
    Report("PREFLIGHT_PRIV_TOS_CHECK_PROMPT_NEW_AGREEMENT");
    // The consent screen takes its place; Show(LoggingIn) brings it back after a yes.
    _progress->Hide();
    auto& screen = Host().Create<AcceptTOSPrivacyUi>();
    // Whoever has never accepted any terms must not read that they have changed.
    const bool isFirstTime = _flow == NewUser || terms.empty();
    // _news outlives the screen. If saving fails below, the next try shows the switches as the
    // player left them.
    const bool agreed = co_await screen.Ask(isFirstTime, isTosAccepted, isPrivacyAccepted, _news);
    screen.Host().Destroy();
    if (!agreed) {
        // Refusing means leaving the account; the next login starts without it.
        co_await ChangeAccount();
        co_return NewReturningChoice;
    }
    Show(LoggingIn);
    // Both versions are sent, also when only one of them was asked about.
    const auto saved = co_await _safety->GetOrUpdateTermsOfService(_gameMaster->TermsOfServiceVersion(), "",
                                                                   _gameMaster->PrivacyPolicyVersion());
    if (saved.Success()) co_return LoggingIn;
    co_return Progress{GeneralServerFailure, "Your answer could not be saved. Please try again."};
}

auto LoginManager::OpenWorld() -> Task<Progress> {
    Report("PREFLIGHT_LOAD_WORLD_START");
    const auto client = Version::Parse(_device->appVersion);
    // A version that can't be read counts as outdated.
    if (!client || IsOutdated(*client, _gameMaster->VersionNumber())) {
        Report("PREFLIGHT_MIMEO_FAILED");
        co_return OutOfDate;
    }
    Say("Looking for your season...");
    // Between two seasons the player gets through only by asking for the last season in the
    // notice, or if the feature for this time is switched on.
    if (!_playerApi->CurrentSeason->has_current_season() && _playerApi->NextSeason->has_next_season()) {
        Report("PREFLIGHT_FINALIZE_LOGIN_STALL_BETWEEN_SEASONS");
        // Its results wait in the world.
        if (!_wantsLastSeason && !_gameMaster->IsFeatureEnabled(FeatureFlags::BETWEEN_SEASONS_V2))
            co_return Progress{BetweenSeasons, kSeasonOver};
    }
    Say("Loading the texts...");
    // Not awaited, so the world opens without waiting for the texts.
    _texts->DownloadTableForCurrentLanguage();
    Report("PREFLIGHT_LOAD_WORLD_MATERIAL_SUCCESS");
    Say("Drawing the map...");
    // Nothing below ends the try any more. A check that can send the player back belongs above
    // this line, or the world would be there without a finished login.
    _world->Create();
    _fadeSeconds = 1;
    Open(kWorldView);
    Report("PREFLIGHT_LOAD_WORLD_SCENE_SUCCESS");
    Say("The map is ready.");
    Report("PREFLIGHT_MIMEO_START");
    Say("Connecting to the world...");
    Fire(MimeoAuthReadySignal{});
    // Without a season there is no id and nothing to ask for. The result is not awaited.
    if (const std::string& season = _playerApi->CurrentSeason->current_season().id(); !season.empty())
        _playerApi->GetFactionScores(LeaderboardRankingType::Global, "", season);
    for (const char* step :
         {"PREFLIGHT_FINALIZE_LOGIN_START", "PREFLIGHT_FINALIZE_LOGIN_SUCCESS", "PREFLIGHT_MIMEO_SUCCESS"})
        Report(step);
    Say("Connected.");
    Say("Here we go!");
    co_return LoggingIn;
}

bool LoginManager::HasCompleted(std::string_view step) const {
    return _inventoryManager->IsTutorialStepCompleted(step);
}

std::vector<Task<>> LoginManager::SendReports() {
    std::vector<Task<>> sent;
    // The list is emptied as it is taken, so no report is sent twice. The tasks are returned for
    // ChangeAccount, which has to wait for them.
    for (const std::string& step : std::exchange(_reports, {}))
        sent.push_back(_inventoryApi->AddPlayerCompletedTutorialStep(step));
    return sent;
}

void LoginManager::Show(UiState state) {
    // CountDown and OnFocus read this to learn whether their notice is still the one on the
    // screen.
    _state = state;
    _ageGate->Host().SetActive(state == AtAgeGate);
    _choice->Show(state == NewReturningChoice);
    _signIn->Show(state == NotLoggedInAdult || state == NotLoggedInChild);
    _progress->Show(state == LoggingIn);
    // Stopped on each change, or the text about waiting could appear on a page that doesn't wait
    // for the server.
    _patience.Stop();
    _waitingText->Hide();
    if (state == LoggingIn) _patience = SayThatItWaits();
    _download->Host().SetActive(state == AtDownloadPrompt);
    // Relies on the order of UiState: the states after AtDownloadPrompt are notices, and those
    // before LoggingIn come ahead of the sign-in. A new state must be put in the right group.
    _notice->Show(state > AtDownloadPrompt);
    _privacyButton->Show(state < LoggingIn);
    _helpButton->Show(state == NotLoggedInAdult || state == NotLoggedInChild || state > AtDownloadPrompt);
}

void LoginManager::Say(const char* status) {
    _statusText->SetTextKey(status);
    _details->Add(status);
}

// An answer takes long.
Task<> LoginManager::SayThatItWaits() {
    // Counted from the last Show(LoggingIn), so a step that takes less than five seconds never
    // brings up the text.
    co_await Seconds(5);
    _waitingText->Show();
}

Task<> LoginManager::GoOnFrom(Progress end) {
    // Takes the first entry with the same state whose reason is either missing or the very same
    // pointer.
    const Notice& notice = *FirstOrNull(kNotices, [&](const Notice& known) {
        return known.state == end.state && (!known.why || known.why == end.why);
    });
    // The inventory may not be there yet after a failure, so here a loaded player is enough to
    // send what has gathered.
    if (_playerApi->LastPlayerApiResponse.Success()) SendReports();
    Show(end.state);
    // A reason from the step is more exact than the general text of the notice and goes before it.
    const char* why = end.why ? end.why : notice.text;
    _noticeText->SetTextKey(why);
    _details->Add(why);
    _wayButton->SetTextKey(kWayTexts[int(notice.way)]);
    _otherWayButton->SetTextKey(kWayTexts[int(notice.otherWay)]);
    _otherWayButton->Show(notice.otherWay != Way::None);
    CountDown();
    // The store, the settings and the help only open something else, so the notice stays and waits
    // for the next tap. The other ways return to Run for a new try; after NotAuthorized that try
    // keeps the choice between new and returning.
    for (;;) {
        const Way way = co_await Tap() == _wayButton.Get() ? notice.way : notice.otherWay;
        if (way == Way::Store)
            _device->OpenUrl(Links::STORE);
        else if (way == Way::Settings)
            _device->OpenAppSettings();
        else if (way == Way::Help)
            GetHelp();
        else if (way == Way::OtherAccount)
            co_return co_await ChangeAccount();
        else if (way == Way::LastSeason)
            co_return void(_wantsLastSeason = true);
        else if (end.state == NotAuthorized)
            co_return void(_knowsFlow = true);  // perhaps with a better password
        else
            co_return;
    }
}

// Whoever comes next finds nothing of this account: all that the game knows goes with its scene.
Task<> LoginManager::ChangeAccount() {
    constexpr double kPatience = 2;
    const double began = Loop().clock.realTime;
    // The reports belong to this account, so they have to go out before the logout.
    const auto reports = _inventory->HasInventory() ? SendReports() : std::vector<Task<>>();
    co_await Until([&] {
        // Waits until all reports are through, but no longer than two seconds, so a slow server
        // can't hold the player here.
        return std::ranges::none_of(reports, &Task<>::Running) || Loop().clock.realTime > began + kPatience;
    });
    _authService->Logout();
    _scenes->LoadMainScene();
    co_await NextFrame();  // which this login doesn't see
}

// Until the next season begins and the player can go on.
Task<> LoginManager::CountDown() {
    _countdown->Hide();
    // Ends as soon as Show sets another state. For all other notices the loop doesn't run at all,
    // and the line after it just makes sure that the button can be seen.
    while (_state == BetweenSeasons) {
        const auto left = Utils::Epoch::TimeUntil(_playerApi->NextSeason->next_season().start_time());
        _countdown->Show(left.count() > 0);
        // The countdown and the button take turns: with 90 seconds left only the time shows, and
        // at 0 the button to try again replaces it.
        _wayButton->Show(left.count() <= 0);
        _countdown->SetText(_texts->ToShortDHMS(left, "<size=60%>{0}</size>"));
        co_await Seconds(1);
    }
    _wayButton->Show();
}

// Returning to the game works like a tap on the first button, which is "Try again" for this
// notice, so the location is checked anew without a tap.
void LoginManager::OnFocus(bool focused) {
    // Back from the settings: perhaps the location is on now.
    if (focused && _state == NoLocationPermission) _tapped = _wayButton.Get();
}

Task<Button*> LoginManager::Tap() {
    // Forgets earlier taps, or one made before the question was shown would answer it.
    _tapped = nullptr;
    co_await Until([this] { return _tapped; });
    co_return _tapped;
}

}  // namespace Orvex
