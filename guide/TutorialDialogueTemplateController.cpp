#include "guide/TutorialDialogueTemplateController.h"

namespace Orvex {

Task<> TutorialDialogueTemplateController::Say(std::string text, DisplayType display, std::string button) {
    const bool taps = display == Continue || display == ContinueNoDialogue || display == ContinueAllowInput;
    const bool blocks = display == Continue || display == ContinueNoDialogue || display == CustomButton;
    _blocker->Show(blocks);
    _banner->Show(display != ContinueNoDialogue);
    _continueButton->Show(taps);
    _customButton->Show(!button.empty());
    _customButton->SetTextKey(button);
    _text->SetText(std::move(text));

    HandlerList<> answered;
    if (taps && blocks) _blocker->Clicked.Add(*this, [&] { answered(); });
    _continueButton->Clicked.Add(*this, [&] { answered(); });
    _customButton->Clicked.Add(*this, [&] { answered(); });
    // The first tap only completes the line.
    Flow line = display == ContinueNoDialogue ? Flow() : Flow(Reveal());
    do co_await Next(answered);
    while (std::exchange(line, Flow()).Running());
}

Task<> TutorialDialogueTemplateController::Reveal() {
    struct Whole {
        TutorialDialogueTemplateController& self;
        ~Whole() {
            if (self._text) self._text->SetShownCharacters(-1);
            if (self._speaker) self._speaker->SetTalks(false);
        }
    } whole{*this};
    _speaker->SetTalks(true);
    const size_t length = _text->Layout().PlainText().size();
    for (float shown = 0; shown < float(length); shown += 60 * Loop().clock.delta) {
        _text->SetShownCharacters(size_t(shown));
        co_await NextFrame();
    }
}

}  // namespace Orvex
