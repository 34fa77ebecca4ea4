#pragma once

#include "app/screens/Screen.h"
#include "settlement/council/CouncilAvatarUI.h"

namespace Orvex {

// Explains how a town is led, and until when.
class CouncilInfoPage : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Slot<Button> _hideInfoButton{this, "hideInfoButton"};
    Slot<Label> _countdown{this, "infoCountdown"};
};

// What all boards about the mayor and the council have: who they are, how long still, and that page.
class CouncilBoard : public Screen {
public:
    void OnCreate() override;
    void OnBackKey() override;
    void OnUpdate() override;

protected:
    void ShowCouncil(std::span<const Core::ClientPlayerProto* const> players);

private:
    Slot<Button> _closeButton{this, "closeButton"}, _showInfoButton{this, "showInfoButton"};
    Slot<CouncilInfoPage> _infoGroup{this, "infoGroup"};
    Slot<Label> _countdown{this, "countdown"};
    Slot<CouncilAvatarUI> _mayor{this, "mayor"}, _council1{this, "council1"}, _council2{this, "council2"};
};

}  // namespace Orvex
