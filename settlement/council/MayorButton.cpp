/*
 * Shows whoever holds the first council seat, or the nobody picture while the council is empty,
 * and redraws on each CouncilLoaded.
 */
#include "settlement/council/MayorButton.h"

#include "avatar/ProfileTextureGenerator.h"
#include "protocol/player/ClientEntity.pb.h"
#include "settlement/council/SettlementCouncil.h"

namespace Orvex {

void MayorButton::OnCreate() {
    _portraits = Host().Create<ProfileTextureGenerator>();
    On<CouncilLoaded>([this] { ShowMayor(); });
    // The council may have loaded before this button existed, and then no signal need follow to
    // fill it.
    ShowMayor();
}

void MayorButton::ShowMayor() {
    const bool isKnown = !_council->Players().empty();
    _nobody->Show(!isKnown);
    _avatar->Show(isKnown);
    _faction->Show(isKnown);
    _name->Show(isKnown);
    if (!isKnown) return;
    const Core::ClientPlayerProto& mayor = _council->Players().front();
    _portraits->SetProfileImage(*_avatar, mayor.avatar(), mayor.faction());
    _faction->SetFaction(mayor.faction());
    _name->SetText(mayor.nickname());
}

}  // namespace Orvex
