/*
 * Keeps the look of the button in step with whether the dice can be thrown. The endless shaking
 * timer is also the state: IsReady asks whether it runs, so starting and killing it is what
 * changes the answer.
 */
#include "settlement/harvest/SettlementDiceTossButton.h"

#include "dice/DiceModels.h"
#include "engine/core/Node.h"

namespace Orvex {

void SettlementDiceTossButton::SetReady(bool isReady) {
    SetInteractable(isReady);
    // A second timer would start without this, and the first could no longer be killed.
    if (isReady == IsReady()) return;
    ShowDice(isReady);
    if (isReady) {
        _shaking = DelayedCall(*this, 2, [this] { ShakeDice(); }).SetLoops(-1);
        return;
    }
    _shaking.Kill();
    // Brings a shake that is under way to its end, so that no die stays tilted or enlarged.
    for (const Picture* dice : {&*_redDice, &*_yellowDice}) CompleteTweensOf(&dice->Host());
}

void SettlementDiceTossButton::ShowDice(bool isReady) {
    constexpr Color kDepleted = Rgb(0x9AA3AD);
    _redDice->SetColor(isReady ? DiceModels::kPair[0][0] : kDepleted);
    _yellowDice->SetColor(isReady ? DiceModels::kPair[1][0] : kDepleted);
    _cooldown->Show(!isReady);
}

void SettlementDiceTossButton::ShakeDice() {
    constexpr float kSeconds = 0.25f;
    if (!IsLive()) return;
    const auto shake = [](Picture& dice, float degrees, float delay) {
        ShakeRotation(dice.Host(), {0, 0, degrees}, kSeconds, 50, 50)
            .SetEase(Ease::InOutQuad)
            .SetDelay(delay);
        PunchScale(dice.Host(), glm::vec3(0.2f), kSeconds).SetDelay(delay);
    };
    shake(*_redDice, 50, 0);
    // The yellow die turns half as far and starts 0.125 seconds after the red one.
    shake(*_yellowDice, 25, kSeconds / 2);
}

}  // namespace Orvex
