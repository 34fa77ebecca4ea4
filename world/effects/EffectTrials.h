#pragma once

#include "world/effects/Effects.h"

namespace Orvex::EffectTrials {

// For whoever works on an effect: shows it in the middle of what is seen. False when there is none of that
// name.
bool Play(Effects& stage, std::string_view name, int amount);
// All that there are.
std::string Names();

}  // namespace Orvex::EffectTrials
