#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {
class Node;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class OrvexTelemetry;
class SafetyApi;
struct MimeoActionStatusSignal;

// The window in which the social app Hearthlight runs; there is one while somebody binds it.
class ISocialWebView {
public:
    virtual ~ISocialWebView() = default;
    // Signs in by itself. Refuses while it is open.
    virtual void OpenSocialWebview(std::function<void()> onOpenComplete, std::function<void()> onClose,
                                   std::string initialRoute) = 0;
    virtual bool IsOpen() const = 0;
    // A notice in its page.
    virtual void SendExternalNotification(const std::string& header, const std::string& message,
                                          int64_t durationMs) = 0;
    virtual void HideWebview() = 0;
};

// Asks the player to accept the guidelines for chats. The answer comes as a MimeoActionStatusSignal of the
// type ChatTerms.
class IChatGuidelinesPrompt {
public:
    virtual ~IChatGuidelinesPrompt() = default;
    virtual void Ask(bool haveChanged) = 0;
};

// The player's rooms in the social app, by their keys there.
struct RegionInfo {
    std::string CrossFactionRegionHash, FactionRegionHash, RegionName;
};
class IRegionHashProvider {
public:
    virtual ~IRegionHashProvider() = default;
    virtual RegionInfo GetCurrentRegion() = 0;
};

// The way into the social app, for those who have accepted the guidelines as they are now.
class HearthlightController : public Service {
public:
    // The player may go there, and there is something to open.
    bool IsAvailable() const;
    // One at a time. The route is a path within the app; anything else leads to its beginning.
    Task<> Open(std::string initialRoute);

    void OnCreate() override;

private:
    Task<bool> CheckChatGuidelinesState();
    void OnStatus(const MimeoActionStatusSignal& signal);
    void OpenHearthlight();

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<IChatGuidelinesPrompt> _guidelines{Need::Optional};
    Inject<InventoryManager> _inventoryManager;
    Inject<ISocialWebView> _webView{Need::Optional};
    Inject<Node> _scene;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<SafetyApi> _safety;
    std::string _initialRoute;
    bool _lockOpen = false, _isAsking = false;
};

}  // namespace Orvex
