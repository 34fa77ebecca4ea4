#pragma once

#include "app/screens/Screen.h"
#include "engine/ui/Widgets.h"

namespace Engine {
class Device;
}

namespace Orvex {

class Friends;
class GameMasterTemplateUpdate;
class SocialApi;

// The player's own code, and a field for somebody else's. A code has twelve digits.
class AddFriend : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnFocus(bool focused) override;

private:
    Task<> ShowCode(bool makeNew);
    Task<> Send();
    std::string CodeToPaste() const;
    void OfferPaste();
    void Say(const char* text, bool isWrong);

    Slot<Button> _backButton{this, "backButton"}, _copyButton{this, "copyButton"},
        _sendButton{this, "sendButton"}, _newCodeButton{this, "newCodeButton"},
        _privacyButton{this, "privacyButton"};
    Slot<Label> _code{this, "code"}, _result{this, "result"};
    Slot<TextField> _input{this, "input"};

    Inject<Device> _device;
    Inject<Friends> _all;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SocialApi> _social;
    Task<> _sending;
};

}  // namespace Orvex
