#pragma once

#include "social/web/WebView.h"
#include "world/hud/HearthlightController.h"

namespace Engine {
class Element;
}

namespace Orvex {

class PageRequests;
class WebBackend;

// The social app in the game: signs the player in, shows its page and hears what that says.
class SocialWebViewRunner : public Service, public ISocialWebView {
public:
    void OpenSocialWebview(std::function<void()> onOpenComplete, std::function<void()> onClose,
                           std::string initialRoute) override;
    bool IsOpen() const override { return bool(_window); }
    void SendExternalNotification(const std::string& header, const std::string& message,
                                  int64_t durationMs) override;
    void HideWebview() override;
    void LoadRoute(const std::string& route);

    static constexpr const char* kFrontend = "https://app.hearthlight.orvex.invalid/";

private:
    Task<> Enter();
    std::string FrontendAddress() const;
    void Load(const std::string& address);
    void OnPageFinished();
    void OnPageError(int code, const std::string& why);
    void OnMessage(const WebMessage& message);
    void OnRawMessage(const std::string& origin, const std::string& text);
    void LogFromPage(const WebMessage& message) const;
    // False, with a line in the log, without a page.
    bool Dispatch(const std::string& arguments, const char* lacking);
    void Fail();  // and tells the player
    void Destroy();

    Inject<IWebViews> _webViews;
    Inject<Node> _scene;
    Inject<WebBackend> _backend;
    Ref<Node> _window, _cover;  // the cover stays until the page is there
    Ref<WebView> _webView;
    Task<> _entering;
    std::function<void()> _onOpenComplete, _onClose;
    std::string _initialRoute, _cachedRoute;
    bool _isLoggedIn = false, _isSigningIn = false, _isShowing = false;
};

}  // namespace Orvex
