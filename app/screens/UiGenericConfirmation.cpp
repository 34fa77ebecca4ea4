/*
 * Shows a dialog with one or two buttons and turns the player's choice into a bool. `Confirm`
 * hands that bool to a coroutine that awaits it, while GenericConfirmations takes questions from
 * signals and answers through their callbacks. Both go through `Ask<UiGenericConfirmation>`, but
 * the refusal of a second question sits in the signal path alone.
 */
#include "app/screens/UiGenericConfirmation.h"

#include "engine/core/Log.h"
#include "engine/ui/Ui.h"

namespace Orvex {

static constexpr const char* LOC_CONFIRM_OK = "OK";
static constexpr const char* LOC_CONFIRM_CANCEL = "Cancel";

Task<bool> UiGenericConfirmation::Run(GenericConfirmationSignal question) {
    const auto show = [](Graphic& part, const std::string& text) {
        part.SetTextKey(text);
        part.Show(!text.empty());
    };
    const auto label = [this](const std::string& text, const char* key, const char* fallback) {
        if (!text.empty()) return text;
        // A key that comes back unchanged counts as untranslated, so "OK" without a translation is
        // shown as "Ok".
        const std::string translated = Ui::In(Scope()).TextFor(key);
        return translated == key ? fallback : translated;
    };
    show(*_title, question.TitleText);
    show(*_description, question.DescriptionText);
    show(*_primaryButton, label(question.PrimaryButtonText, LOC_CONFIRM_OK, "Ok"));
    show(*_secondaryButton, label(question.SecondaryButtonText, LOC_CONFIRM_CANCEL, "Cancel"));
    // Has to follow the label: `show` has just made the button visible, since its text falls back
    // to "Cancel" even for a question with one button.
    _secondaryButton->Show(question.HasSecondaryButton);
    Task<Button*> choice =
        question.HasSecondaryButton ? Choice(*_primaryButton, *_secondaryButton) : Choice(*_primaryButton);
    co_return co_await choice == &*_primaryButton;
}

Task<bool> Confirm(Scoped& asker, std::string title, std::string text, std::string yes, std::string no) {
    GenericConfirmationSignal question{.TitleText = std::move(title),
                                       .DescriptionText = std::move(text),
                                       .PrimaryButtonText = std::move(yes),
                                       .HasSecondaryButton = true,
                                       .SecondaryButtonText = std::move(no)};
    return Ask<UiGenericConfirmation>(asker, std::move(question));
}

void GenericConfirmations::OnConfirmationSignal(const GenericConfirmationSignal& signal) {
    if (_question.Running())
        return Log::Error(
            "GenericConfirmationSignal fired before an existing confrimation has resolved. Ignoring.");
    _asker = signal.Asker;
    // A Ref whose owner has ended looks like one that was never set. Without this flag OnUpdate
    // would stop each question that names no asker.
    _hasAsker = bool(signal.Asker);
    // Put takes the signal by value, so the coroutine keeps its own copy of the texts and
    // callbacks after this handler returns.
    _question.Begin([&] { return Put(signal); });
}

void GenericConfirmations::OnUpdate() {
    if (_hasAsker && !_asker) _question.Stop();
}

// The question stands until its callback has run: that can't ask another.
Task<> GenericConfirmations::Put(GenericConfirmationSignal signal) {
    const bool isPrimary = co_await Ask<UiGenericConfirmation>(*this, signal);
    const auto& answer = isPrimary ? signal.OnPrimaryClick : signal.OnSecondaryClick;
    // The asker can end during the wait above, and its callback may capture what ended with it.
    if (answer && (!_hasAsker || _asker)) Log::Guard("an answer", answer);
}

}  // namespace Orvex
