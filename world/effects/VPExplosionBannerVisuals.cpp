/*
 * Fills a banner with a faction's points and slides it upwards in steps: Reveal brings it in, Lift
 * raises it and Leave fades it out higher up. Init comes first, as it sets what is shown.
 */
#include "world/effects/VPExplosionBannerVisuals.h"

#include "engine/core/Log.h"
#include "engine/ui/Tweens.h"

namespace Orvex {

void VPExplosionBannerVisuals::Init(Faction::FactionColor faction, int vpCount, bool isBonus) {
    const std::string_view animal = UI::FactionColors::Icon(faction);
    // Only logged; the banner still appears, with an empty icon.
    if (animal.empty()) Log::Error("Unsupported faction " + std::to_string(int(faction)));
    _banner->SetFill(UI::FactionColors::Get(*Ui::In(Scope()).theme, faction));
    _count->SetIcon(animal);
    _count->SetText("+" + std::to_string(vpCount) + " " + Ui::In(Scope()).TextFor("VP"));
    _bonus->Show(isBonus);
}

Tween VPExplosionBannerVisuals::Slide(float offset, float alpha, bool unscaled) {
    Tween fade = Fade(*_banner, alpha, 0.3f), move = MoveAnchored(*_banner, {0, offset}, 0.4f);
    move.SetEase(alpha > 0 ? Ease::OutBack : Ease::InCubic);
    if (unscaled) fade.SetUnscaled(), move.SetUnscaled();
    // The move takes 0.4 seconds and the fade 0.3, so whoever waits for the move has waited for
    // both.
    return move;
}

void VPExplosionBannerVisuals::Reveal(bool unscaled) {
    _banner->Transform().SetAnchoredPosition({0, -520});
    Slide(-340, 1, unscaled);
}
void VPExplosionBannerVisuals::Lift(bool unscaled) { Slide(-250, 1, unscaled); }
Task<> VPExplosionBannerVisuals::Leave(bool unscaled) { co_await Slide(-80, 0, unscaled); }

}  // namespace Orvex
