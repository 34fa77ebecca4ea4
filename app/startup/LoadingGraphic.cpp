/*
 * Draws and animates the overlays that cover the screen during loading. LoadingGraphic fades its
 * cover and its error panel with a tween each, while LoadingBuffer has a single one and leaves its
 * triggers to subclasses. Before a new fade begins the old one is killed, since a fade-out left
 * running would end in Exit and switch the node off under the new display.
 */
#include "app/startup/LoadingGraphic.h"

namespace Orvex {

void LoadingDots::Draw(Painter& painter) {
    const Rect area = Transform().PaintArea();
    // The time wraps after exactly one sine period, so the dots don't jump, and the float stays
    // precise however long the program runs.
    const float time = float(std::fmod(Loop().clock.realTime, 1.2));
    for (int dot = 0; dot < 3; ++dot) {
        // Each dot follows 0.16 of a period after the one before: they peak at 0.3, 0.49 and 0.68
        // seconds. The negative half of the sine is cut off below, so a dot rests half the time.
        const float beat = std::sin((time / 1.2f - float(dot) * 0.16f) * 6.2832f);
        const glm::vec2 center = area.Center() + glm::vec2(float(dot - 1) * 68, -14 * std::max(beat, 0.f));
        painter.Circle(center, 20 + 4 * std::max(beat, 0.f), _style.text.color);
    }
}

namespace {

constexpr glm::vec3 kTiny(0.1f), kLarge(1.1f), kNormal(1);

Tween FadeTo(CanvasGroup& group, float alpha, float seconds) {
    // Happens when the tween is made, not when it ends: a group that fades out lets touches
    // through at once.
    group.SetBlocksTouches(alpha > 0);
    return Fade(group, alpha, seconds).SetUnscaled();
}

// Once the group is there, the node grows a little too large and finds back after a while.
Tween Open(CanvasGroup& group, Node& node, float pause) {
    node.SetLocalScale(kTiny);
    return Sequence(group)
        .Append(FadeTo(group, 1, 0.3f))
        .Append(Scale(node, kLarge, 0.1f))
        .Interval(pause)
        .Append(Scale(node, kNormal, 0.1f))
        .Run()
        .SetUnscaled();
}

}  // namespace

void LoadingGraphic::OnCreate() {
    _confirmationBtn->Clicked.Add(*this, &LoadingGraphic::ConfirmError);
    Exit();
}

void LoadingGraphic::Show() {
    Host().SetActive(true);
    _shown = true;
    _panelFade.Kill();
    _confirmationPanel->Hide();
    _fade.Kill();
    _fade = Open(*_loadingCanvasGroup, _loadingGraphic->Host(), 0);
}

void LoadingGraphic::ShowError(std::string errorText) {
    // The panel needs the cover beneath it, even if the error comes when nothing was shown.
    if (!_shown) Show();
    _confirmationText->SetText(std::move(errorText));
    _confirmationPanel->Show();
    // A fade left over from ConfirmError would hide the panel and the cover on completion.
    _panelFade.Kill();
    _panelFade = Open(*_confirmationPanel, _confirmationPanel->Host(), 0.15f);
}

void LoadingGraphic::ConfirmError() {
    _panelFade.Kill();
    _panelFade = FadeTo(*_confirmationPanel, 0, 0.25f).OnComplete([this] {
        _confirmationPanel->Hide();
        Hide();
    });
    // Runs while the panel is still fading. A handler that calls Show kills that fade, and with it
    // the Hide in its completion.
    OnErrorConfirmed.Run();  // whoever tries again shows it anew
}

void LoadingGraphic::Hide() {
    // The flag falls at the start of the fade, so a second Hide doesn't start it over.
    if (!std::exchange(_shown, false)) return;
    _fade.Kill();
    _fade = FadeTo(*_loadingCanvasGroup, 0, 0.25f).OnComplete([this] { Exit(); });
}

void LoadingGraphic::Exit() {
    _loadingCanvasGroup->SetAlpha(0);
    _confirmationPanel->SetAlpha(0);
    _confirmationPanel->Hide();
    Host().SetActive(false);
}

void LoadingBuffer::OnCreate() {
    InitializeSignalListeners();
    Exit();
}

void LoadingBuffer::Show() {
    Host().SetActive(true);
    _fade.Kill();
    _fade = Sequence(*this)
                .Append(FadeTo(*_loadingCanvasGroup, 1, 0.2f))
                .Interval(0.1f)
                .Append(Scale(_loadingGraphic->Host(), kNormal, 0.1f))
                .Run()
                .SetUnscaled();
}

void LoadingBuffer::Hide() {
    _fade.Kill();
    // The shrinking runs beside the longer fade, so Exit comes after 0.25 seconds.
    _fade = Sequence(*this)
                .Append(Scale(_loadingGraphic->Host(), kTiny, 0.1f))
                .Join(FadeTo(*_loadingCanvasGroup, 0, 0.25f))
                .Run()
                .SetUnscaled()
                .OnComplete([this] { Exit(); });
}

void LoadingBuffer::Exit() {
    _loadingCanvasGroup->SetAlpha(0);
    _loadingGraphic->Host().SetLocalScale(kTiny);
    Host().SetActive(false);
}

GenericLoadingScreen& GenericLoadingScreen::Create(Node& parent, bool isHearthlightLoader) {
    auto& screen = parent.Create<GenericLoadingScreen>();
    screen._hearthlightLoader->Show(isHearthlightLoader);
    screen._orvexLoader->Show(!isHearthlightLoader);
    return screen;
}

}  // namespace Orvex
