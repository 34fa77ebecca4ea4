#include "app/login/LoginManager.h"

#include "app/localization/LocalizationManager.h"
#include "app/login/IWorldViewFactory.h"
#include "platform/auth/AuthService.h"
#include "rpc/PingApi.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/player/PlayerApi.h"

namespace Orvex {

static const ShownBy<LoginManager> kLogin{"Login"};

void LoginManager::OnCreate() {
    _versionText->ShowInternalVersion = true;
    OnTap(_startButton, &LoginManager::Start);
    Fire(MimeoSetupSignal{});
}

void LoginManager::OfferStart(std::string status) {
    _download->Host().SetActive(false);
    _statusText->SetTextKey(std::move(status));
    _startButton->Show();
}

Task<> LoginManager::Start() {
    _startButton->Hide();
    _download->Host().SetActive(true);
    _statusText->SetTextKey("Signing in ...");
    const bool signedIn = co_await SignIn();
    if (!signedIn) {
        OfferStart("Signing in did not work. Please try again.");
        co_return;
    }
    _world->Create();
    OpenScreen("WorldView");
}

Task<bool> LoginManager::SignIn() {
    using Corvane::Platform::Mimeo::AuthEvent;
    if (!_authService->IsConnected()) {
        const auto result = co_await _authService->Login("google");
        if (result.AuthStatus != AuthEvent::Authorized) co_return false;
    }
    Fire(MimeoAuthReadySignal{});
    _texts->DownloadTableForCurrentLanguage();
    _statusText->SetTextKey("Learning the rules ...");
    co_await _gameMaster->RequestClientGmts();
    const auto time = co_await _pingApi->GetServerTime();
    const auto player = co_await _playerApi->GetPlayer(true);
    co_return time.Success() && player.Success() && _gameMaster->IsInitialized();
}

}  // namespace Orvex
