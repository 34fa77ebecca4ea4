#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "world/hud/HearthlightController.h"

namespace Engine {
class Device;
}

namespace Orvex {

// Asks the player to accept the guidelines, which they can read first. "Accept", "Decline", or "Error" when
// the server doesn't know of it.
class AcceptChatGuidelinesUi : public Dialog {
public:
    Task<std::string> Run(bool haveChanged);

private:
    Slot<Label> _newText{this, "newText"}, _changedText{this, "changedText"};
    Slot<Button> _linkButton{this, "linkButton"}, _acceptButton{this, "acceptButton"},
        _declineButton{this, "declineButton"};
    Inject<Device> _device;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SafetyApi> _safety;
};

// Nobody chats without having accepted the guidelines as they are now.
class ChatGuidelines : public Service, public IChatGuidelinesPrompt {
public:
    void Ask(bool haveChanged) override { Put(haveChanged); }
    // Asks only who has to be asked.
    Task<bool> AreAccepted();

private:
    Task<bool> Put(bool haveChanged);

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SafetyApi> _safety;
};

}  // namespace Orvex
