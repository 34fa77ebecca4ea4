/*
 * Makes a label pop up, rise and fade, and lets callers wait for it. Play resets the label, starts
 * the growing and the fading alongside and waits for the rise. At creates a Flytext for a single
 * flight and destroys its node afterwards.
 */
#include "app/widgets/Flytext.h"

#include "engine/core/Log.h"

namespace Orvex {

Task<> Flytext::At(Element& element, std::string text, std::string_view icon) {
    auto& flytext = element.Host().Create<Flytext>();
    flytext.SetIcon(icon);
    Task<> flight = flytext.Play(std::move(text));
    // The node may be gone by the end of the flight, so it is held by a Ref and tested before use.
    const Ref<Node> node = flytext.Host();
    co_await flight;
    if (node) node->Destroy();
}

void Flytext::SetIcon(std::string_view icon) { _label->SetIcon(icon); }
void Flytext::MultiplyFontSize(float times) { _label->SetFontSize(_label->GetStyle().text.size * times); }

Task<> Flytext::Play(std::string text) {
    constexpr float kFloatSeconds = 1.2f, kFloatDistance = 180, kFadeSeconds = 0.5f;
    // A second call ends at once and leaves the running flight and its text alone.
    if (_isPlaying) {
        Log::Warning("Multiple calls to Play on the same flytext is not allowed.");
        co_return;
    }
    _isPlaying = true;
    _label->SetText(std::move(text));
    _label->Show();
    _label->SetAlpha(1);
    _label->Transform().SetAnchoredPosition({0, 0});
    _label->Host().SetLocalScale(glm::vec3(0));
    Scale(_label->Host(), glm::vec3(1), 0.25f).SetEase(Ease::OutBack);
    // Starts after 1.2 - 0.5 = 0.7 seconds and so ends together with the rise.
    Fade(*_label, 0, kFadeSeconds).SetDelay(kFloatSeconds - kFadeSeconds);
    co_await MoveAnchored(*_label, {0, kFloatDistance}, kFloatSeconds).SetEase(Ease::OutCubic);
    _label->Hide();
    _isPlaying = false;
}

}  // namespace Orvex
