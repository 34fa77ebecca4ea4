#pragma once

#include "engine/ui/Graphic.h"

namespace Orvex {

// How the current mini-game is played. Each binds its own.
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
