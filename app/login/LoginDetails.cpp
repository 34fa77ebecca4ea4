/*
 * Collects what happens during the login in a panel that opens after repeated knocks, and offers
 * buttons there to copy the log, forget the cached sign-in and try out a token request.
 */
#include "app/login/LoginDetails.h"

#include "app/support/LogShareController.h"
#include "engine/text/Format.h"
#include "platform/auth/AuthService.h"
#include "platform/auth/TokenProviderService.h"

namespace Orvex {

void LoginDetails::OnCreate() {
    _closeButton->Clicked.Add(*this, &LoginDetails::Close);
    _copyLogButton->Clicked.Add(*this, [this] { _log->SaveLogToClipboard(); });
    _forgetButton->Clicked.Add(*this, [this] { _authService->DebugClearCachedData(); });
    _googleTokenButton->Clicked.Add(*this, [this] { RequestToken("google"); });
    _facebookTokenButton->Clicked.Add(*this, [this] { RequestToken("facebook"); });
}

void LoginDetails::Knock() {
    if (++_knocks >= 3) Host().SetActive(true);
}

void LoginDetails::Close() {
    // Three new knocks are needed to open it again.
    _knocks = 0;
    Host().SetActive(false);
}

void LoginDetails::Add(std::string_view text) {
    if (text.empty()) return;
    const double now = Loop().clock.realTime;
    // The label holds one text, so each entry is put before all earlier ones and the whole is set
    // anew.
    _text = Format(Culture::Invariant(), "{0:0.000} {1}\n", now, text) + _text;
    _detailText->SetText(_text);
}

// Only whether it works; the token stays secret.
Task<> LoginDetails::RequestToken(std::string provider) {
    // The provider is taken by value: the caller's temporary string is gone by the time the token
    // comes.
    const auto token = co_await _tokens->RequestToken(provider);
    token.CleanupToken();
    Add(provider + (token.Success ? ": a token came" : ": " + token.ErrorMsg));
}

}  // namespace Orvex
