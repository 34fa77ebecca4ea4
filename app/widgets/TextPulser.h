#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

// Makes the text beside it swell and glow, again and again.
class TextPulser : public Component {
public:
    Color LerpColor = Rgb(0xD26818);
    float GrowAmount = 5;

    void DoAnimate(float singlePulse);
    void StopAnimation();

private:
    void Show(float glow);
    Tween _pulse, _return;
    float _glow = 0, _startSize = 0;
    Color _startColor;
};

}  // namespace Orvex
