#pragma once

#include <cstdint>

#include "engine/text/EnumNames.h"

namespace Engine {

NAMED_ENUM(Ease, uint8_t, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
           InOutCubic, InQuart, OutQuart, InOutQuart, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
           InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

// 0 to 1 for t from 0 to 1; back and elastic go beyond in between.
float Evaluate(Ease ease, float t);

}  // namespace Engine
