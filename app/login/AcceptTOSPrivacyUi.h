#pragma once

#include "app/settings/NewsChoice.h"
#include "app/startup/Tolka2DController.h"
#include "engine/ui/Widgets.h"

namespace Engine {
class Device;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class InternetConnectivityCheck;
class InventoryApi;
class PlayerApi;
class SoundManager;

// Asks for consent to the terms and the privacy policy, then which news the player would like to get.
class AcceptTOSPrivacyUi : public Component {
public:
    void OnCreate() override;
    // Whether the player has agreed to everything; what they had accepted before is not asked. The news that
    // they want stand there as they chose them last.
    Task<bool> Ask(bool isNewUser, bool isTOSAccepted, bool isPrivacyAccepted,
                   std::optional<NewsChoice>& news);

private:
    Task<bool> AskForTerms();
    Task<bool> AskForPrivacy(std::optional<NewsChoice>& news);

    // Shows that page in place of the last. Whether the player then says yes; the back key says no, but
    // refuses no news.
    Task<bool> Agrees(Element& page, Button& yes, Button& no);
    void Jump();

    Slot<CanvasGroup> _pages{this, "pages"};
    Slot<Element> _terms{this, "terms"}, _decline{this, "decline"}, _privacy{this, "privacy"},
        _notifications{this, "notifications"};
    Slot<Label> _termsText{this, "termsText"}, _privacyText{this, "privacyText"};
    Slot<Button> _termsYesButton{this, "termsYesButton"}, _termsNoButton{this, "termsNoButton"},
        _declineYesButton{this, "declineYesButton"}, _declineNoButton{this, "declineNoButton"},
        _acceptPrivacyButton{this, "acceptPrivacyButton"},
        _declinePrivacyButton{this, "declinePrivacyButton"},
        _acceptNotificationsButton{this, "acceptNotificationsButton"};
    Slot<Button> _termsOfServiceLinkButton{this, "termsOfServiceLinkButton"},
        _privacyPolicyButton{this, "privacyPolicyButton"};
    Slot<Toggle> _emailToggle{this, "emailToggle"}, _pushNotificationToggle{this, "pushNotificationToggle"};
    Slot<Tolka2DController> _tolka{this, "tolka"};
    Inject<Device> _device;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InternetConnectivityCheck> _connection;
    Inject<InventoryApi> _inventoryApi;
    Inject<PlayerApi> _playerApi;
    Inject<SoundManager> _sounds;
    std::optional<bool> _answer;
};

}  // namespace Orvex
