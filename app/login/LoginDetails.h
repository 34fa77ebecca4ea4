#pragma once

#include "app/startup/VersionText.h"
#include "engine/ui/Widgets.h"

namespace Corvane::Platform::Auth {
class AuthService;
class TokenProviderService;
}  // namespace Corvane::Platform::Auth

namespace Orvex {

class LogShareController;

// What has happened during the login, for those who help players. It opens after three knocks.
class LoginDetails : public Component {
public:
    void OnCreate() override;
    void Knock();
    // The newest comes first, with the seconds since the start.
    void Add(std::string_view text);

private:
    void Close();
    Task<> RequestToken(std::string provider);

    Slot<VersionText> _version{this, "version"};
    Slot<Label> _detailText{this, "detailText"};
    Slot<Button> _closeButton{this, "closeButton"}, _copyLogButton{this, "copyLogButton"},
        _forgetButton{this, "forgetButton"}, _googleTokenButton{this, "googleTokenButton"},
        _facebookTokenButton{this, "facebookTokenButton"};
    Inject<LogShareController> _log;
    Inject<Corvane::Platform::Auth::AuthService> _authService;
    Inject<Corvane::Platform::Auth::TokenProviderService> _tokens;
    std::string _text;
    int _knocks = 0;
};

}  // namespace Orvex
