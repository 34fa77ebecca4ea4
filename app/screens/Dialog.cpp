/*
 * Brings a dialog in with a slide and a fade, and removes it after fading out. OnJoin must come
 * first, as both animations need its canvas group.
 */
#include "app/screens/Dialog.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

void Dialog::OnJoin() {
    Host().GetOrAdd<Canvas>().SetOrder(100);
    _group = Host().Add<CanvasGroup>();
}

void Dialog::OnStart() {
    auto& panel = *Host().Children().front()->Get<Element>();
    const glm::vec2 rest = panel.Transform().AnchoredPosition();
    panel.Transform().SetAnchoredPosition(rest + glm::vec2(0, transitionDistance));
    // Unscaled, so the dialog still moves while the game clock stands still.
    MoveAnchored(panel, rest, transitionInDuration).SetEase(transitionInEase).SetUnscaled();
    _group->SetAlpha(0);
    _fade = Fade(*_group, 1, transitionInDuration);
    _fade.SetEase(transitionInEase).SetUnscaled();
}

void Dialog::Leave() {
    // Switched off at once, so no tap reaches the buttons during the fade.
    _group->SetInteractable(false);
    _group->SetBlocksTouches(false);
    _fade.Kill();
    _fade = Fade(*_group, 0, transitionOutDuration);
    _fade.SetEase(transitionOutEase).SetUnscaled().OnComplete([this] { Host().Destroy(); });
}

}  // namespace Orvex
