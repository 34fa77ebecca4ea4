#pragma once

#include "engine/core/Flow.h"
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

    Task<> Say(std::string text, DisplayType display, std::string button);
    void MoveToTop(bool top) { _banner->Transform().Place(top ? "fill top" : "fill bottom"); }

private:
    Task<> Reveal();

    Slot<TouchArea> _blocker{this, "blocker"};
    Slot<Element> _banner{this, "banner"};
    Slot<Speaker> _speaker{this, "speaker"};
    Slot<Label> _text{this, "text"};
    Slot<Button> _continueButton{this, "continueButton"}, _customButton{this, "customButton"};
};

}  // namespace Orvex
