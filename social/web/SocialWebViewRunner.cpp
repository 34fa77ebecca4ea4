/*
 * Shows the social app in a web view above the game's screens and carries messages both ways.
 * Opening builds the window with a loading cover, then loads either the app's front page or,
 * before the first sign-in, a sign-in page with a web token. The page slides in when it first
 * finishes loading; closing slides it out and destroys the window, after which the opener's
 * callback runs. Login state and last route outlive the window, so a later opening can skip the
 * sign-in and return to the same place.
 */
#include "social/web/SocialWebViewRunner.h"

#include "app/screens/UiGenericConfirmation.h"
#include "app/startup/LoadingGraphic.h"
#include "engine/net/Http.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Tweens.h"
#include "runtime/log/Log.h"
#include "runtime/media/AndroidBackButton.h"
#include "social/web/LocationPinger.h"
#include "social/web/PageRequests.h"
#include "social/web/WebBackend.h"

namespace Orvex {

using Corvane::Platform::Debugging::Log;
using Corvane::Platform::Debugging::LogLevel;

// Fade and slide share this time in both directions, so they end together.
static constexpr float kAnimationTime = 0.25f;

// --- Coming and going

void SocialWebViewRunner::OpenSocialWebview(std::function<void()> onOpenComplete,
                                            std::function<void()> onClose, std::string initialRoute) {
    // The window exists until the closing slide has ended, so opening during it is refused too.
    // This stands before the callbacks are stored, so that those of the first opener aren't
    // overwritten.
    if (_window) return Log::ErrorToChannel(kHearthlightLog, "Tried to open webview while it's already open");
    _onOpenComplete = std::move(onOpenComplete);
    _onClose = std::move(onClose);
    _initialRoute = std::move(initialRoute);
    Scope().Get<LocationPinger>();  // tells and
    Scope().Get<PageRequests>();    // learns where the player is, from the first visit on

    constexpr int kAboveScreens = 90;
    _window = _scene->AddChild("SocialWebView");
    _window->Add<Canvas>().SetOrder(kAboveScreens);
    _window->Create<TouchArea>().Transform().Fill();
    _cover = _window->AddChild("cover");
    _cover->Add<RectTransform>().Fill();
    GenericLoadingScreen::Create(*_cover, true);
    auto& back = _window->Create<Button>();
    back.SetAlpha(0);
    back.Clicked.Add(*this, &SocialWebViewRunner::HideWebview);
    back.Host().Add<AndroidBackButton>();

    _webView = _webViews->Create(*_window);
    auto& page = _webView->Host().GetOrAdd<CanvasGroup>();
    // The page starts transparent and one screen width to the right, which leaves the cover in
    // view until OnPageFinished brings it in.
    page.SetAlpha(0);
    page.Transform().SetAnchoredPosition({Canvas::kReference.x, 0});
    _webView->PageFinished.Add(*this, &SocialWebViewRunner::OnPageFinished);
    _webView->PageError.Add(*this, &SocialWebViewRunner::OnPageError);
    _webView->MessageReceived.Add(*this, &SocialWebViewRunner::OnMessage);
    _webView->RawMessageReceived.Add(*this, &SocialWebViewRunner::OnRawMessage);
    _webView->Keyboard.Add(*this, [this](const std::string& event) { Dispatch(ScriptText(event), ""); });
    // Started after the handlers are attached, so no page event is missed. The task is kept so
    // that HideWebview can stop it while it waits for the token.
    _entering = Enter();
}

Task<> SocialWebViewRunner::Enter() {
    if (_isLoggedIn) co_return Load(FrontendAddress());
    const auto token = co_await _backend->GetWebToken();
    if (!token)
        Log::ErrorToChannel(kHearthlightLog, "Failed to get web token with message {0}", token.Error());
    else if (token->empty())
        Log::ErrorToChannel(kHearthlightLog, "Missing token when logging in to social webview");
    if (!token || token->empty()) co_return Fail();
    // Set before loading, because the next finished page is taken as proof that the sign-in
    // worked.
    _isSigningIn = true;
    Load(std::string(WebBackend::kAddress) + "/token_signin?t=" + UrlEncode(*token) + "&GameName=ORV");
}

// A route given at opening wins over the last one visited. "/friends" becomes
// "friends?interopType=..." and "friends?tab=2" becomes "friends?tab=2&interopType=...".
std::string SocialWebViewRunner::FrontendAddress() const {
    std::string route = _initialRoute.empty() ? _cachedRoute : _initialRoute;
    route.erase(0, route.find_first_not_of('/'));  // the address ends with one
    route += route.find('?') == route.npos ? "?" : "&";
    return kFrontend + route +
           "interopType=hearthlight&embeddedClientInfo=%7B%22Platform%22:%20%22embedded%22,%20%22Game%22:%20%"
           "22ORV%22%7D";
}

// Just the part before the question mark is logged, since the query of the sign-in address holds
// the token.
void SocialWebViewRunner::Load(const std::string& address) {
    Log::VerboseToChannel(kHearthlightLog, "WebView opening URL: {0}", address.substr(0, address.find('?')));
    _webView->Load(address);
}

// A page that leaves may still speak.
void SocialWebViewRunner::OnPageFinished() {
    if (!_webView) return;
    // The exchange uses up the flag, so one sign-in load counts once, and a login already known
    // stays.
    _isLoggedIn |= std::exchange(_isSigningIn, false);
    // Later pages finish inside a view that is already showing and must not repeat the slide or
    // the callback.
    if (std::exchange(_isShowing, true)) return;
    auto& page = *_webView->Host().Get<CanvasGroup>();
    Fade(page, 1, kAnimationTime);
    MoveAnchored(page, {0, 0}, kAnimationTime).OnComplete([this] {
        _cover->SetActive(false);
        _onOpenComplete();
    });
}

void SocialWebViewRunner::OnPageError(int code, const std::string& why) {
    Log::ErrorToChannel(kHearthlightLog, "Page errored on load with code {0}, message {1}", code, why);
    // Makes the next opening fetch a new token and sign in again.
    _isLoggedIn = false;
    Fail();
}

void SocialWebViewRunner::Fail() {
    HideWebview();
    Fire(GenericConfirmationSignal{.DescriptionText = "Unable to connect\nPlease try again later.."});
}

// A page that was never shown has nothing to slide out, so the window goes at once and the close
// callback runs within this call. The same happens on a second call during the slide, since the
// flag is down by then.
void SocialWebViewRunner::HideWebview() {
    if (!_window) return;
    _entering.Stop();
    if (!std::exchange(_isShowing, false)) return Destroy();
    _cover->SetActive(false);
    // The showing flag is already down, so a late finish would start the opening slide again, and
    // a late error would call Fail.
    _webView->PageFinished.Clear();  // what still comes doesn't bring it back
    _webView->PageError.Clear();
    auto& page = *_webView->Host().Get<CanvasGroup>();
    Fade(page, 0, kAnimationTime);
    MoveAnchored(page, {Canvas::kReference.x, 0}, kAnimationTime).OnComplete([this] { Destroy(); });
}

void SocialWebViewRunner::Destroy() {
    // The end of the slide may come after another call has already destroyed the window; this
    // keeps the close callback from running twice.
    if (!_window) return;
    Log::VerboseToChannel(kHearthlightLog, "Destroying webview.");
    _window->Destroy();
    _window = nullptr;
    _webView = nullptr;
    // A sign-in cut short must not be credited to the first page of the next opening.
    _isSigningIn = false;
    _onClose();
}

// --- What the game tells the page

bool SocialWebViewRunner::Dispatch(const std::string& arguments, const char* lacking) {
    if (!_webView) return Log::ErrorToChannel(kHearthlightLog, lacking), false;
    _webView->EvaluateJavaScript("__HEARTHLIGHT_ACTION_DISPATCHER__.dispatch(" + arguments + ")");
    return true;
}

void SocialWebViewRunner::LoadRoute(const std::string& route) {
    // The empty route is refused here just when there is a view; without one, Dispatch reports the
    // missing view instead.
    if (_webView && route.empty())
        return Log::ErrorToChannel(kHearthlightLog, "Ignoring attempt to load null or empty route");
    if (Dispatch("'navigate', " + ScriptText(route), "Tried to open route when _webView is null"))
        Log::VerboseToChannel(kHearthlightLog, "WebView opening route: {0}", route);
}

void SocialWebViewRunner::SendExternalNotification(const std::string& header, const std::string& message,
                                                   int64_t durationMs) {
    Dispatch("'externalNotification', " + ScriptText(header) + ", " + ScriptText(message) + ", " +
                 std::to_string(durationMs),
             "Tried to send notification when _webView is null");
}

// --- What the page tells the game

void SocialWebViewRunner::OnRawMessage(const std::string& origin, const std::string& text) {
    auto message = WebMessage::Parse(text);
    if (!message) return Log::ErrorToChannel(kHearthlightLog, "Received an invalid message");
    // The origin comes with the event, not from the text, and has to be set first because
    // OnMessage decides by it.
    message->Origin = origin;
    OnMessage(*message);
}

void SocialWebViewRunner::OnMessage(const WebMessage& message) {
    if (!_webView) return;
    // Stands before every action, so a page from elsewhere can't close the view, change the stored
    // route or reach the phone.
    if (message.Origin != OriginOf(WebBackend::kAddress) && message.Origin != OriginOf(kFrontend))
        return Log::WarnToChannel(kHearthlightLog, "A page of {0} asks for what is the app's",
                                  message.Origin);
    const std::string action = message["action"];
    if (action == "logout") {
        Log::VerboseToChannel(kHearthlightLog, "Logging out of hearthlight.");
        HideWebview();
    } else if (action == "reload") {
        Log::VerboseToChannel(kHearthlightLog, "Hearthlight session expired.");
        // Unlike a plain close, this sends the next opening through the sign-in page with a new
        // token.
        _isLoggedIn = false;
        HideWebview();
    } else if (action == "locationChange") {
        const std::string url = message["url"];
        Log::VerboseToChannel(kHearthlightLog, "New hearthlight url change: {0}",
                              url.substr(0, url.find('?')));
        // An empty url keeps the previous route. The query is cut from the log but kept here.
        if (!url.empty()) _cachedRoute = url;
    } else if (action == "console") {
        LogFromPage(message);
    } else if (!Scope().Get<PageRequests>().Take(*_webView, message)) {
        Log::WarnToChannel(kHearthlightLog, "Ignoring unhandled message. Path: {0} Arg count: {1}",
                           message.Path, message.Arguments.size());
        for (const auto& [name, value] : message.Arguments)
            Log::WarnToChannel(kHearthlightLog, "{0}:\n{1}", name, value);
    }
}

void SocialWebViewRunner::LogFromPage(const WebMessage& message) const {
    static constexpr std::pair<std::string_view, LogLevel> kLevels[] = {
        {"error", LogLevel::Error},   {"warn", LogLevel::Warning}, {"info", LogLevel::Info},
        {"debug", LogLevel::Verbose}, {"log", LogLevel::Verbose},  {"trace", LogLevel::Trace}};
    const std::string said = message["level"];
    // A miss yields the end of the table, so the entry may be read only after the isKnown check.
    const auto* level = std::ranges::find(kLevels, said, &std::pair<std::string_view, LogLevel>::first);
    const bool isKnown = level != std::end(kLevels);
    if (!isKnown) Log::ErrorToChannel(kHearthlightLog, "Unrecognized log level from JS {0}", said);
    if (const std::string text = message["message"]; !text.empty())
        Log::LogToChannel("[Hearthlight JS Console]", isKnown ? level->second : LogLevel::Off, "{0}", text);
}

}  // namespace Orvex
