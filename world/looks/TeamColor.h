#pragma once

#include "engine/render/Color.h"
#include "protocol/Forward.h"

namespace Orvex {

// Of what belongs to a faction, on the map and on boards; pale for none.
inline Engine::Color TeamColor(Faction::FactionColor faction) {
    constexpr uint32_t kColors[] = {0xF6E7CF, 0xC8453F, 0x2F6FC4, 0xE9A820};
    return Engine::Rgb(kColors[size_t(faction) < std::size(kColors) ? faction : 0]);
}

}  // namespace Orvex
