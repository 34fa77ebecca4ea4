#pragma once

#include <glm/vec3.hpp>

namespace Orvex {

class DiceMinigameCameraController;
class DiceMinigameDiceController;

// A game in which dice are thrown at tiles, as its dice see it.
struct IDiceMinigameGenerator {
    virtual ~IDiceMinigameGenerator() = default;
    // It lies still, or has fallen out of sight. Once for each.
    virtual void DieFinished(DiceMinigameDiceController& die) = 0;
    // The one in the player's hand; may be null.
    virtual DiceMinigameDiceController* LeadDie() const = 0;
    virtual DiceMinigameCameraController& CameraController() const = 0;
    virtual void SetLeadDie(DiceMinigameDiceController& die) = 0;
    virtual void HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3& velocity) = 0;
    // Several players throw at once, and their dice don't stay.
    virtual bool IsDiceRaid() const = 0;
    virtual void ReadyNextDie() = 0;
    virtual void RunCameraZoom() = 0;
};

}  // namespace Orvex
