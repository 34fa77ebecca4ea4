/*
 * Shows one line of dialogue and waits for an answer that fits its display type. Say sets up the
 * card, starts Reveal to type the text while the speaker talks, then waits on one handler list
 * that taps and both buttons feed. An answer during typing completes the text, and the next one
 * ends the call.
 */
#include "guide/TutorialDialogueTemplateController.h"

#include "engine/ui/Tweens.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

// The buttons stay, what was said ends.
struct Listener : Owner {
    ~Listener() override { EndOwned(); }
};

Task<> TutorialDialogueTemplateController::Say(std::string text, DisplayType display, std::string button,
                                               Ref<Figure> speaker) {
    // Takes back a Leave from just before, so that OnUpdate doesn't destroy the card under the new
    // line.
    _leaving = false;
    const bool taps = display == Continue || display == ContinueNoDialogue || display == ContinueAllowInput;
    const bool blocks = display == Continue || display == ContinueNoDialogue || display == CustomButton;
    _blocker->Show(blocks);
    const bool speaks = display != ContinueNoDialogue;
    _speaker->Show(speaks && !speaker);
    _text->Show(speaks);
    ShowPrompt(taps);
    _customButton->Show(!button.empty());
    _customButton->SetTextKey(button);
    _text->SetText(std::move(text));

    HandlerList<> answered;
    // Declared after the list that its handlers call, so it is destroyed first and ends them while
    // that list still exists.
    Listener listener;
    bool isTapped = false;  // and no button, which has a sound of its own
    if (taps)
        for (TouchArea* area : {_blocker.Get(), _card.Get()})
            area->Clicked.Add(listener, [&] { isTapped = true, answered(); });
    _continueButton->Clicked.Add(listener, [&] { answered(); });
    _customButton->Clicked.Add(listener, [&] { answered(); });
    // The first tap only completes the line.
    if (!speaker) speaker = _speaker->CharacterContainer();
    Flow line = speaks ? Flow(Reveal(std::move(speaker))) : Flow();
    // Taking the flow out of line drops it, and Reveal's cleanup then shows the whole text. On the
    // next pass line is empty, so that answer ends the loop; without spoken text the first one
    // does.
    do co_await Next(answered);
    while (std::exchange(line, Flow()).Running());
    if (isTapped) Scope().Get<SoundManager>().PlaySfx(AudioEvents::General::gn_menu_select);
}

// Whoever waits for long sees the button move.
void TutorialDialogueTemplateController::ShowPrompt(bool shown) {
    _prompt->Show(shown);
    _continueButton->Show(shown);
    _pulse.Kill();
    // A pulse killed midway would otherwise leave the button enlarged.
    _continueButton->Host().SetLocalScale(glm::vec3(1));
    if (!shown) return;
    _prompt->SetAlpha(0);
    Fade(*_prompt, 1, 0.2f);
    _pulse = Scale(_continueButton->Host(), glm::vec3(1.15f), 0.8f)
                 .SetEase(Ease::InOutQuad)
                 .SetDelay(3)
                 .SetLoops(8, Loop::Yoyo);
}

// Whoever isn't the guide has one of four other voices, always the same one.
std::string_view TutorialDialogueTemplateController::VoiceOf(const Figure* speaker) const {
    using namespace AudioEvents::IntroTutorialVO;
    const auto* person = dynamic_cast<const AvatarContainer*>(speaker);
    if (!person || person == _speaker->CharacterContainer()) return IntroTutorial1;
    constexpr std::string_view kVoices[] = {IntroTutorial2, IntroTutorial3, IntroTutorial4, IntroTutorial5};
    // Picked by a hash of the look: a hash of 10 gives 10 % 4 = 2, so IntroTutorial4.
    return kVoices[std::hash<std::string>()(person->tempProto().SerializeAsString()) % std::size(kVoices)];
}

Task<> TutorialDialogueTemplateController::Reveal(Ref<Figure> speaker) {
    using namespace AudioEvents;
    // Its destructor runs when the typing ends and also when the flow is dropped, so text, figure
    // and voice are settled either way.
    struct Whole {
        TutorialDialogueTemplateController& self;
        Ref<Figure> speaker;
        SoundManager& sound;
        ~Whole() {
            if (self._text) self._text->SetShownCharacters(-1);
            if (speaker) speaker->talks = false;
            sound.StopDialogueSfx(IntroTutorialVO::GroupName);
        }
    } whole{*this, std::move(speaker), Scope().Get<SoundManager>()};
    if (whole.speaker) whole.speaker->talks = true;
    whole.sound.PlayDialogueSfx(IntroTutorialVO::GroupName, VoiceOf(whole.speaker.Get()));
    const size_t length = _text->Layout().PlainText().size();
    // Sixty characters a second whatever the frame rate: 90 take 1.5 seconds.
    for (float shown = 0; shown < float(length); shown += 60 * Loop().clock.delta) {
        _text->SetShownCharacters(size_t(shown));
        co_await NextFrame();
    }
}

}  // namespace Orvex
