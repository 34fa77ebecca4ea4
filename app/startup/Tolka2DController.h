#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

// The game's second character, a sheep. Once it is switched on it jumps, and blinks and wags its tail now and
// then. It can look after the player's finger.
class Tolka2DController : public Graphic {
public:
    float maxWait = 4;  // seconds between blinks; it wags a third as often
    bool followsTouches = false;

    void TolkaToggle(bool state);

    void OnUpdate() override;
    glm::vec2 Measure(float) override { return {320, 300}; }
    void Draw(Painter& painter) override;

private:
    Task<> Repeat(float Tolka2DController::*movement, float factor);
    float RandomFloat() const;

    Task<> _blinking, _wagging;
    float _jump = 0, _blink = 0, _wag = 0;  // each goes from 0 to 1 and back
    glm::vec2 _gaze{0}, _target{0};
};

}  // namespace Orvex
