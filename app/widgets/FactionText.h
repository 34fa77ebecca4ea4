#pragma once

#include "engine/core/Names.h"
#include "engine/render/Color.h"
#include "protocol/Forward.h"

namespace Engine {
class Theme;
}

namespace Orvex::UI::FactionColors {

// Of what is written on that faction's colour.
Color On(const Theme& theme, Faction::FactionColor faction);

}  // namespace Orvex::UI::FactionColors
