#pragma once

#include "app/widgets/FactionVisuals.h"

namespace Orvex {

class ProfileTextureGenerator;
class SettlementCouncil;

// The mayor of the open settlement, with face, name and faction. Where there is none yet, a crown.
class MayorButton : public Button {
public:
    void OnCreate() override;

private:
    void ShowMayor();

    Slot<Picture> _avatar{this, "avatar"}, _nobody{this, "nobody"};
    Slot<UI::FactionImage> _faction{this, "faction"};
    Slot<Label> _name{this, "name"};
    Inject<SettlementCouncil> _council;
    Ref<ProfileTextureGenerator> _portraits;
};

}  // namespace Orvex
