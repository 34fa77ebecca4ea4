#pragma once

#include "engine/ui/Widgets.h"
#include "rpc/RpcSignals.h"
#include "runtime/assets/TieredFactory.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

// Tells the player that a call to the server has failed, and with which code.
class ServerErrorUi : public Component {
public:
    class Factory;

    void OnJoin() override;
    void OnCreate() override;

private:
    void OnOkClicked();

    Slot<Label> _txtErrorMessage{this, "txtErrorMessage"}, _txtErrorCode{this, "txtErrorCode"};
    Slot<Button> _okButton{this, "okButton"};
    Inject<ServerErrorSignal> _settings;
    Inject<PlayerInventoryUpdate> _inventory{Need::Optional};
};

// Shows the dialog on every ServerErrorSignal: one at a time, and only if the settings switch it on.
class ServerErrorUi::Factory : public TieredFactory<ServerErrorUi, ServerErrorSignal> {
public:
    void OnCreate() override { Initialize(); }

private:
    Task<> Initialize();
    Task<> OnServerError(ServerErrorSignal signal);

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<ScreenHistoryManager> _screens;
    bool _loading = false;
};

}  // namespace Orvex
