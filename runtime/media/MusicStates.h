/*
 * Declares the music states as an enumeration over int32_t.
 */
#pragma once

#include "engine/text/EnumNames.h"

namespace Orvex {

NAMED_ENUM(MusicStates, int32_t, Dice, MainMenu, MapMusic, Settlement, Trade, None)

}  // namespace Orvex
