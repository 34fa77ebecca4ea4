#pragma once

#include "engine/core/Flow.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "guide/Speaker.h"

namespace Orvex {

// The guide says something.
class TutorialDialogueTemplateController : public Component {
public:
    enum DisplayType {
        Continue,               // until the player taps; nothing else can be touched
        WaitForInput,           // as long as the flow keeps it, while the player does something else
        CustomButton,           // until the player presses the button; nothing else can be touched
        ContinueNoDialogue,     // until the player taps; what is said stands elsewhere
        WaitForInputExitEarly,  // as WaitForInput
        ContinueAllowInput,     // until the player taps "next"; all else can be touched as well
    };

    // The picture of the guide makes way for whoever else speaks.
    Task<> Say(std::string text, DisplayType display, std::string button, Ref<Figure> speaker = {});
    // Goes, unless the next line follows at once: the guide doesn't blink.
    void Leave() { _leaving = true; }
    bool IsLeaving() const { return _leaving && !Host().Destroying(); }
    void OnUpdate() override {
        if (_leaving) Host().Destroy();
    }
    // The guide stands at the right there, clear of the back button.
    void MoveToTop(bool top) {
        _banner->Transform().Place(top ? "fill top" : "fill bottom");
        _speaker->Host().SetSiblingIndex(top ? 1 : 0);
    }
    // Leaves so much room below.
    void MoveUp(float by) {
        _banner->Transform().SetPadding(_banner->Transform().Padding() + glm::vec4(0, 0, 0, by));
    }

private:
    std::string_view VoiceOf(const Figure* speaker) const;
    Task<> Reveal(Ref<Figure> speaker);
    void ShowPrompt(bool shown);

    Slot<TouchArea> _blocker{this, "blocker"}, _card{this, "card"};
    Slot<Element> _banner{this, "banner"};
    Slot<Speaker> _speaker{this, "speaker"};
    Slot<Label> _text{this, "text"}, _prompt{this, "prompt"};
    Slot<Button> _continueButton{this, "continueButton"}, _customButton{this, "customButton"};
    Tween _pulse;
    bool _leaving = false;
};

}  // namespace Orvex
