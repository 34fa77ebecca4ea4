#include "app/screens/UiGenericConfirmation.h"

#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "runtime/media/AndroidBackButton.h"

namespace Orvex {

static constexpr const char* LOC_CONFIRM_OK = "OK";
static constexpr const char* LOC_CONFIRM_CANCEL = "Cancel";

void UiGenericConfirmation::OnJoin() {
    Host().GetOrAdd<Canvas>().SetOrder(100);
    _group = Host().Add<CanvasGroup>();
}

void UiGenericConfirmation::OnCreate() {
    On(&UiGenericConfirmation::OnConfirmationSignal);
    _primaryButton->Clicked.Add(*this, [this] { Answer(&GenericConfirmationSignal::OnPrimaryClick); });
    _secondaryButton->Clicked.Add(*this, [this] { Answer(&GenericConfirmationSignal::OnSecondaryClick); });
    for (Button* button : {_primaryButton.Get(), _secondaryButton.Get()})
        button->Host().Add<AndroidBackButton>();
    Host().SetActive(false);
}

void UiGenericConfirmation::OnConfirmationSignal(const GenericConfirmationSignal& signal) {
    if (_activeSignal)
        return Log::Error(
            "GenericConfirmationSignal fired before an existing confrimation has resolved. Ignoring.");
    _fade.Kill();
    auto show = [](Graphic& part, const std::string& text) {
        part.SetText(text);
        part.Show(!text.empty());
    };
    auto label = [this](const std::string& text, const char* key, const char* fallback) {
        if (!text.empty()) return text;
        std::string translated = Ui::In(Scope()).TextFor(key);
        return translated == key ? fallback : translated;
    };
    show(*_title, signal.TitleText);
    show(*_description, signal.DescriptionText);
    show(*_primaryButton, label(signal.PrimaryButtonText, LOC_CONFIRM_OK, "Ok"));
    show(*_secondaryButton,
         signal.HasSecondaryButton ? label(signal.SecondaryButtonText, LOC_CONFIRM_CANCEL, "Cancel") : "");
    // The back key declines, if that is possible.
    _primaryButton->Host().Get<AndroidBackButton>()->SetEnabled(!signal.HasSecondaryButton);
    Host().SetActive(true);
    _activeSignal = signal;
    _hasAsker = static_cast<bool>(signal.Asker);

    _slide.Complete();  // the body rests where it belongs
    const glm::vec2 rest = _contentTransform->Transform().AnchoredPosition();
    _contentTransform->Transform().SetAnchoredPosition(rest + glm::vec2(0, transitionDistance));
    _slide = MoveAnchored(*_contentTransform, rest, transitionInDuration);
    _slide.SetEase(transitionInEase).SetUnscaled();
    _group->SetAlpha(0);
    _fade = Fade(*_group, 1, transitionInDuration);
    _fade.SetEase(transitionInEase).SetUnscaled();
}

void UiGenericConfirmation::OnUpdate() {
    if (_activeSignal && _hasAsker && !_activeSignal->Asker) Close();
}

// The question stands until its callback has run: that can't ask another.
void UiGenericConfirmation::Answer(std::function<void()> GenericConfirmationSignal::*callback) {
    if (!_activeSignal) return;
    auto& answer = *_activeSignal.*callback;
    if (answer && (!_hasAsker || _activeSignal->Asker)) Log::Guard("an answer", answer);
    Close();
}

void UiGenericConfirmation::Close() {
    _activeSignal.reset();
    _fade.Kill();
    _fade = Fade(*_group, 0, transitionOutDuration);
    _fade.SetEase(transitionOutEase).SetUnscaled().OnComplete([this] { Host().SetActive(false); });
}

}  // namespace Orvex
