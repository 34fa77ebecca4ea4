#pragma once

#include "engine/ui/Dropdown.h"
#include "sightframe/remote/RemoteConnection.h"

namespace Sightframe {

// The phone's first screen when an app at a desk is to use it:
// how to reach the desk, and the PIN to write there.
class RemoteConnectionUI : public Component {
public:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override { _link->Disconnect(); }

private:
    static constexpr int kPinLength = 6;
    void Connect();

    Slot<Panel> _background{this, "background"};
    Slot<Node> _preConnectUI{this, "preConnectUI"};
    Slot<Dropdown> _connectionMode{this, "connectionMode"};
    Slot<Button> _connectButton{this, "connectButton"};
    Slot<Label> _pinDisplay{this, "pinDisplay"};
    Slot<Label> _isConnectedText{this, "isConnectedText"};
    Slot<Label> _remoteDeviceID{this, "remoteDeviceID"};
    Inject<RemoteConnection> _link;
    bool _hasSelectedMode = false;
};

}  // namespace Sightframe
