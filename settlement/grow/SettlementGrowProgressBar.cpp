/*
 * Moves the bar to a new ratio over time and keeps the glare at its moving end. Each SetProgress
 * replaces the fade and the fill of the one before.
 */
#include "settlement/grow/SettlementGrowProgressBar.h"

#include "app/widgets/MeterFillUIVFXConfig.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

void SettlementGrowProgressBar::OnCreate() {
    _glare->SetAlpha(0);
    _glare->Host().Add<UI::MeterFillUIVFXConfig>().Initialize(Faction::UNSET_FACTION);
}

void SettlementGrowProgressBar::SetProgress(float ratio, bool vfxOn, float seconds) {
    constexpr float kFade = 0.15f;
    // An older fade would otherwise darken the glare that is lit next.
    KillTweensOf(_glare.Get());
    if (vfxOn) _glare->SetAlpha(1);
    Fade(*_glare, 0, kFade).SetDelay(vfxOn ? seconds : 0);
    _fill.Kill();
    // Starts from the value shown now, so an interrupted fill goes on without a jump.
    _fill = Animate(*this, Value(), ratio, seconds, [this](float value) {
        SetValue(value);
        _glare->Transform().SetAnchor({value, 0.5f});
    });
    _fill.SetEase(Ease::OutQuad);
}

}  // namespace Orvex
