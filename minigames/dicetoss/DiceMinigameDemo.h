/*
 * Brings together a screen and the game that dice report to, for one stage at a time. The mode is
 * not kept here but read from the stage's camera, so a stage has to exist before a die is
 * initialized or asks for the camera. Thrown dice stay in the list, and a count of the finished
 * ones tells when the last is done.
 */
#pragma once

#include "app/screens/Screen.h"
#include "minigames/dicetoss/IDiceMinigameGenerator.h"
#include "minigames/island/DiceStage.h"
#include "minigames/widgets/RewardIcons.h"
#include "minigames/widgets/TokenMeter.h"

namespace Orvex {

// Developers throw dice at a small island, as each of the games does it: `open DiceMinigameDemo; press
// FabledHarvest; drag throwArea 0 400`
class DiceMinigameDemo : public Screen, public IDiceMinigameGenerator {
public:
    using Mode = DiceStage::Mode;

    void OnCreate() override;
    // Leaving for the card game has destroyed the stage, so a new round begins, whatever the mode
    // was before.
    void OnReturn() override { Begin(Mode::DiceTossMinigame); }
    void OnDestroy() override;

    void DieFinished(DiceMinigameDiceController& die) override;
    DiceMinigameDiceController* LeadDie() const override { return _lead.Get(); }
    DiceMinigameCameraController& CameraController() const override { return _stage->Eye(); }
    void SetLeadDie(DiceMinigameDiceController& die) override { _lead = die; }
    void HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3& velocity) override;
    bool IsDiceRaid() const override { return CameraController().mode == Mode::FabledHarvest; }
    void ReadyNextDie() override;
    void RunCameraZoom() override { CameraController().ResetPosition(0.1f); }

    const std::vector<Ref<DiceMinigameDiceController>>& Dice() const { return _dice; }

private:
    void Begin(Mode mode);
    void AddDice();

    Slot<Row> _modes{this, "modes"};
    Slot<RewardIcons> _rewards{this, "rewards"};
    Slot<TokenMeter> _meter{this, "meter"};
    Slot<Button> _cardButton{this, "cardButton"}, _closeButton{this, "closeButton"};
    Ref<DiceStage> _stage;
    // Empty again as soon as the die is thrown.
    Ref<DiceMinigameDiceController> _lead;
    std::vector<Ref<DiceMinigameDiceController>> _dice;
    size_t _finished = 0;
};

}  // namespace Orvex
