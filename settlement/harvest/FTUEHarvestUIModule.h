#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "settlement/harvest/ChitUi.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

// Tells at a player's first harvest what was rolled, and which tiles pay for that.
class FTUEHarvestUIModule : public Component {
public:
    // Shows that roll; fires TutorialStarted once it has been seen.
    void Init(int redDice, int yellowDice);
    // The tiles that pay stand out.
    void TransitionSettlementOverview();
    void EndTutorial();
    void Close();

    void OnCreate() override;
    void OnEnable() override;

private:
    Task<> TransitionSettlementOverviewIntro();

    Slot<CanvasGroup> _group{this, "group"}, _overview{this, "overview"};
    Slot<Label> _rolledText{this, "rolledText"};
    Slot<Picture> _redDice{this, "redDice"}, _yellowDice{this, "yellowDice"};
    Slot<ChitUi> _rolled{this, "rolled"}, _star{this, "star"}, _notRolled{this, "notRolled"};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<Animator> _animator;
    Task<> _intro;
};

}  // namespace Orvex
