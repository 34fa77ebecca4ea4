/*
 * Presents the first roll: the group fades in while two dice slide into place, then an intro
 * animation plays and TutorialStarted is fired half a second later. The EndTutorial signal fades
 * the group out again. Close puts everything back to its hidden starting state, which Init relies
 * on for the slide.
 */
#include "settlement/harvest/FTUEHarvestUIModule.h"

#include "app/localization/LocalizationManager.h"
#include "dice/DiceModels.h"
#include "settlement/harvest/RewardsSignals.h"

namespace Orvex {

void FTUEHarvestUIModule::OnCreate() {
    _animator = Host().Add<Animator>();
    Close();
}
void FTUEHarvestUIModule::OnEnable() {
    On<Orvex::EndTutorial>([this] { EndTutorial(); });
}

void FTUEHarvestUIModule::Close() {
    constexpr glm::vec2 kDiceOff{600, 0};
    _intro.Stop();
    _group->SetShown(false);
    _overview->SetAlpha(0);
    for (Picture* dice : {&*_redDice, &*_yellowDice}) {
        // A slide still waiting for its delay would otherwise bring the dice back after they were
        // put aside.
        KillTweensOf(&dice->Host());
        dice->Transform().SetAnchoredPosition(kDiceOff);
    }
    _rolledText->SetText("");
}

void FTUEHarvestUIModule::Init(int redDice, int yellowDice) {
    // A 7 is shown as chit 1, while the text below still names the 7.
    const int sum = redDice + yellowDice, chit = sum == 7 ? 1 : sum;
    _rolled->SetValue(chit);
    // Must differ from the rolled chit: 3 and 4 give chits 1 and 2, but 1 and 1 give 2 and 12.
    _notRolled->SetValue(chit == 2 ? 12 : 2);
    _rolledText->SetText(_texts->Format("You rolled {0}", sum));
    const auto show = [](Picture& dice, int face, const Color& color, float delay) {
        dice.SetIcon("dice" + std::to_string(face));
        dice.SetColor(color);
        MoveAnchored(dice, {0, 0}, 0.5f).SetDelay(delay);
    };
    show(*_redDice, redDice, DiceModels::kPair[0][0], 1);
    show(*_yellowDice, yellowDice, DiceModels::kPair[1][0], 1.5f);
    _group->SetBlocksTouches(true);
    Fade(*_group, 1, 0.5f).OnComplete([this] { _intro = TransitionSettlementOverviewIntro(); });
}

Task<> FTUEHarvestUIModule::TransitionSettlementOverviewIntro() {
    _animator->Play("FTUEHarvestUISettlementOverviewIntro");
    _overview->SetAlpha(1);
    co_await Seconds(0.5f);
    Fire(TutorialStarted{});
}

void FTUEHarvestUIModule::TransitionSettlementOverview() {
    _animator->Play("FTUEHarvestUISettlementOverview");
    _overview->SetAlpha(1);
}

void FTUEHarvestUIModule::EndTutorial() {
    // Touches pass through at once, without waiting for the fade.
    _group->SetBlocksTouches(false);
    Fade(*_group, 0, 0.25f);
}

}  // namespace Orvex
