/*
 * Runs the connection screen: a click on the button makes a PIN, shows it and connects with it,
 * and from then on each update shows the state of the link as a text and a colour.
 */
#include "sightframe/remote/RemoteConnectionUI.h"

#include <random>

namespace Sightframe {

void RemoteConnectionUI::OnStart() {
    _background->SetFill(Color(0, 0, 0, 1));
    _connectionMode->SetOptions({"USB", "Internet"});
    _connectButton->Clicked.Add(*this, &RemoteConnectionUI::Connect);
}

void RemoteConnectionUI::Connect() {
    _hasSelectedMode = true;
    std::random_device source;
    // Both ends are included: 25 letters, A to Y.
    std::uniform_int_distribution<int> letter('A', 'Y');
    std::string pin;
    while (pin.size() < kPinLength) pin += static_cast<char>(letter(source));
    _pinDisplay->SetText(pin);
    // The options set in OnStart stand in the order of ConnectionMethod, USB as 0 and Internet as
    // 1, so the value is cast as it is.
    _link->InitIfNone(static_cast<RemoteConnection::ConnectionMethod>(_connectionMode->Value()));
    _link->Connect(pin);
    _preConnectUI->SetActive(false);
}

void RemoteConnectionUI::OnUpdate() {
    if (!_hasSelectedMode) return;
    const auto show = [this](const char* state, const Color& color) {
        if (_isConnectedText->Text() != state) _isConnectedText->SetText(state);
        _background->SetFill(color);
    };
    if (_link->IsConnected()) {
        show("Connected to editor!", Color(1, 0, 0, 1));
        // Written once; a later connection doesn't change it.
        if (_remoteDeviceID->Text().empty())
            _remoteDeviceID->SetText("Remote Device ID: " + _link->ConnectionID());
    } else if (_link->IsReady()) {
        show("Waiting for connection...", Color(0, 0, 1, 1));
    } else {
        show("Waiting for service...", Color(1, 0, 1, 1));
    }
}

}  // namespace Sightframe
