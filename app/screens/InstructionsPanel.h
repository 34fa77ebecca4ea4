#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// Explains the current mini-game; each mini-game binds its own panel.
struct ITutorialInfoProvider {
    std::string TutorialText;
};

class InstructionsPanel : public Label {
public:
    void OnEnable() override { SetText(_tutorialInfoProvider->TutorialText); }

private:
    Inject<ITutorialInfoProvider> _tutorialInfoProvider;
};

}  // namespace Orvex
