#pragma once

#include "app/screens/Screen.h"
#include "social/CodeEntry.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class Friends;
class GameMasterTemplateUpdate;
class SocialApi;

namespace PlatformAPI {
class LocalizationManager;
}

// The player's own code, and a field for somebody else's. A code has twelve digits.
class AddFriend : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override { ShowCode(false); }

private:
    Task<> ShowCode(bool makeNew);
    Task<> Send(std::string code);

    Slot<Button> _backButton{this, "backButton"}, _copyButton{this, "copyButton"},
        _newCodeButton{this, "newCodeButton"}, _privacyButton{this, "privacyButton"};
    Slot<Label> _code{this, "code"};
    Slot<CodeEntry> _entry{this, "entry"};

    Inject<Device> _device;
    Inject<Friends> _all;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SocialApi> _social;
    Inject<StoredSettings> _settings;
};

}  // namespace Orvex
