#include "app/startup/LoadingGraphic.h"

namespace Orvex {

void LoadingDots::Draw(Painter& painter) {
    const Rect area = Transform().PaintArea();
    const float time = float(std::fmod(Loop().clock.realTime, 1.2));
    for (int dot = 0; dot < 3; ++dot) {
        const float beat = std::sin((time / 1.2f - float(dot) * 0.16f) * 6.2832f);
        const glm::vec2 center = area.Center() + glm::vec2(float(dot - 1) * 68, -14 * std::max(beat, 0.f));
        painter.Circle(center, 20 + 4 * std::max(beat, 0.f), _style.text.color);
    }
}

namespace {

// From nothing over a little too much to its size.
void PopIn(Node& node) {
    node.SetLocalScale(glm::vec3(0.1f));
    Scale(node, glm::vec3(1), 0.4f).SetEase(Ease::OutBack).SetUnscaled();
}

Tween FadeTo(CanvasGroup& group, float alpha, float seconds) {
    group.SetBlocksTouches(alpha > 0);
    return Animate(group, group.Alpha(), alpha, seconds, [&group](float value) { group.SetAlpha(value); })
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
    _fade.Kill();
    _fade = FadeTo(*_loadingCanvasGroup, 1, 0.3f);
    PopIn(_loadingGraphic->Host());
}

void LoadingGraphic::ShowError(std::string errorText) {
    if (!_shown) Show();
    _confirmationText->SetText(std::move(errorText));
    _confirmationPanel->Show();
    FadeTo(*_confirmationPanel, 1, 0.3f);
    PopIn(_confirmationPanel->Host());
}

void LoadingGraphic::ConfirmError() {
    FadeTo(*_confirmationPanel, 0, 0.25f).OnComplete([this] {
        _confirmationPanel->Hide();
        Hide();
    });
    OnErrorConfirmed.Run();
}

void LoadingGraphic::Hide() {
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
    _fade = FadeTo(*_loadingCanvasGroup, 1, 0.2f);
    PopIn(_loadingGraphic->Host());
}

void LoadingBuffer::Hide() {
    _fade.Kill();
    _fade = FadeTo(*_loadingCanvasGroup, 0, 0.25f).OnComplete([this] { Exit(); });
}

void LoadingBuffer::Exit() {
    _loadingCanvasGroup->SetAlpha(0);
    Host().SetActive(false);
}

GenericLoadingScreen& GenericLoadingScreen::Create(Node& parent, bool isHearthlightLoader) {
    auto& screen = parent.Create<GenericLoadingScreen>();
    screen._hearthlightLoader->Show(isHearthlightLoader);
    screen._orvexLoader->Show(!isHearthlightLoader);
    return screen;
}

}  // namespace Orvex
