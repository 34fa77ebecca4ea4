#include "app/login/LoginManager.h"

#include "app/localization/LocalizationManager.h"
#include "platform/auth/AuthService.h"
#include "rpc/PingApi.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"

namespace Orvex {

static const ShownBy<LoginManager> kLogin{"Login"};

void LoginManager::OnCreate() {
    _versionText->ShowInternalVersion = true;
    _download->Host().SetActive(false);
    _statusText->SetText("");
    OnTap(_startButton, &LoginManager::Start);
}

Task<> LoginManager::Start() {
    _startButton->Hide();
    _download->Host().SetActive(true);
    _statusText->SetTextKey("Signing in ...");
    const bool signedIn = co_await SignIn();
    if (signedIn) {
        OpenScreen("WorldPlaceholder");
        co_return;
    }
    _download->Host().SetActive(false);
    _statusText->SetTextKey("Signing in did not work. Please try again.");
    _startButton->Show();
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
    co_return time.Success() && _gameMaster->IsInitialized();
}

}  // namespace Orvex
