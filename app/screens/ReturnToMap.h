#pragma once

#include "engine/core/Scoped.h"

namespace Orvex {

// Closes all screens that lie over the map, whoever's eyes the player sees it through.
void ReturnToMap(const Engine::Scoped& by);

}  // namespace Orvex
