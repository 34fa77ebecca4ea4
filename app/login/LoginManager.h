#pragma once

#include "app/login/AgeGateUi.h"
#include "app/login/DownloadUi.h"
#include "app/login/LoginDetails.h"
#include "app/login/WaitingForServerText.h"
#include "app/safety/WarningUi.h"
#include "app/screens/Screen.h"
#include "app/settings/NewsChoice.h"
#include "rpc/ApiResponse.h"

namespace Engine {
class Device;
class StoredSettings;
}  // namespace Engine
namespace Corvane::Platform::Auth {
class AuthService;
struct AuthResult;
}  // namespace Corvane::Platform::Auth
namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class AssetBundleApi;
class ContentBundles;
class GameMasterTemplateUpdate;
class HelpDeskManager;
class IScenes;
class IWorldViewFactory;
class InventoryApi;
class InventoryManager;
class PlayerApi;
class PlayerInventoryUpdate;
class SafetyApi;
class VersionCheckService;
namespace PlatformAPI {
class LocalizationManager;
}

// What the login shows, or how it has ended.
NAMED_ENUM(UiState, int32_t, AtAgeGate, NewReturningChoice, NotLoggedInAdult, NotLoggedInChild, LoggingIn,
           LoggedIn, AtDownloadPrompt, NotAuthorized, ShowLoginDetail, ReturningUserNoAccount,
           ChildParentalPermission, BetweenSeasons, GeneralServerFailure, DeviceConfiguationError,
           NoInternetError, NoLocationPermission, OutOfDate)
NAMED_ENUM(LoginFlowType, int32_t, Unassigned, NewUser, ReturningUser)

// Lets the player in, from the title to the open world. Who comes back need not touch anything.
class LoginManager : public Screen {
public:
    void OnCreate() override;
    void OnQuit() override;
    void OnBackKey() override {
        if (_backButton->CanBeUsed()) _backButton->Click();
    }
    void OnFocus(bool focused) override;

private:
    // LoggingIn as long as the login goes on; else how it ended and, where there is more than one reason,
    // why.
    struct Progress {
        Progress(UiState state, const char* why = nullptr) : state(state), why(why) {}
        UiState state;
        const char* why;
    };
    using Step = Task<Progress> (LoginManager::*)();
    enum class Way;
    struct Notice;
    struct AuthenticationOption;  // a way to sign in
    static const Step kSteps[];
    static const Notice kNotices[];
    static const AuthenticationOption kOptions[];

    Task<> Run();
    Task<Progress> LogIn();

    // The steps, in their order.
    Task<Progress> CheckDevice();
    Task<Progress> ChooseAccount();
    Task<Progress> SignIn();
    Task<Progress> LoadPlayer();
    Task<Progress> DownloadContent();
    Task<Progress> LoadInventory();
    Task<Progress> LoadGameData();
    Task<Progress> FindPosition();
    Task<Progress> CheckTerms();
    Task<Progress> OpenWorld();

    Task<> ChangeAccount();
    Task<> OfferToCancel();
    Task<Progress> WhyNoPlayer(BasePlatformApiResponse player);
    Progress WhyNotSignedIn(const Corvane::Platform::Auth::AuthResult& result) const;
    Progress ShutOut(WarningType notice) const;
    bool HasCompleted(std::string_view step) const;
    // For those who watch how players get in. Each name arrives once for a player, so they wait until it is
    // known which the server has.
    void Report(std::string step) { _reports.push_back(std::move(step)); }
    std::vector<Task<>> SendReports();

    Task<> SignInToHelpDesk();
    void GetHelp();

    void Show(UiState state);
    // What it does now.
    void Say(const char* status);
    Task<> SayThatItWaits();
    // Says how the login has ended, until the player has taken a way on.
    Task<> GoOnFrom(Progress end);
    Task<> CountDown();
    Task<Button*> Tap();

    Slot<AgeGateUi> _ageGate{this, "ageGate"};
    Slot<DownloadUi> _download{this, "download"};
    Slot<Element> _choice{this, "choice"}, _signIn{this, "signIn"}, _progress{this, "progress"},
        _notice{this, "notice"}, _kidsAccount{this, "kidsAccount"};
    Slot<Button> _newButton{this, "newButton"}, _returningButton{this, "returningButton"};
    Slot<Button> _googleButton{this, "googleButton"}, _facebookButton{this, "facebookButton"},
        _kidsButton{this, "kidsButton"}, _backButton{this, "backButton"};
    Slot<TextField> _nameField{this, "nameField"}, _passwordField{this, "passwordField"};
    Slot<Label> _flowText{this, "flowText"}, _statusText{this, "statusText"}, _noticeText{this, "noticeText"},
        _countdown{this, "countdown"};
    Slot<ProgressBar> _progressBar{this, "progressBar"};
    Slot<WaitingForServerText> _waitingText{this, "waitingText"};
    Slot<Button> _cancelButton{this, "cancelButton"};
    Slot<Button> _wayButton{this, "wayButton"}, _otherWayButton{this, "otherWayButton"};
    Slot<Button> _privacyButton{this, "privacyButton"}, _helpButton{this, "helpButton"};
    Slot<LoginDetails> _details{this, "details"};
    Slot<Button> _versionButton{this, "versionButton"};

    Inject<Device> _device;
    Inject<StoredSettings> _settings;
    Inject<Corvane::Platform::Auth::AuthService> _authService;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _deviceManager;
    Inject<AssetBundleApi> _bundles;
    Inject<ContentBundles> _content;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HelpDeskManager> _helpDesk;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SafetyApi> _safety;
    Inject<VersionCheckService> _versions;
    Inject<WarningUi::Factory> _warnings;
    Inject<IScenes> _scenes;
    Inject<IWorldViewFactory> _world;
    Inject<PlatformAPI::LocalizationManager> _texts;

    UiState _state = UiState::LoggingIn;
    LoginFlowType _flow = LoginFlowType::Unassigned;
    bool _knowsFlow = false;  // whoever tries again isn't asked once more
    bool _wantsLastSeason = false;
    std::optional<NewsChoice> _news;  // that the player wants
    const AuthenticationOption* _option = nullptr;
    std::vector<BasePlatformApiResponse> _gameData;  // without which nobody plays
    std::vector<BasePlatformApiResponse> _seasons;
    std::vector<std::string> _reports;
    Button* _tapped = nullptr;
    Tween _bar;
    Task<> _patience;
};

}  // namespace Orvex
