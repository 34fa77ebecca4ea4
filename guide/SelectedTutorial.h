#pragma once

#include <string>

#include "engine/core/Scoped.h"

namespace Orvex {

// The quest of the main story that the player goes about now: the last one they have looked at. Hints that
// belong to a quest show its way alone.
struct SelectedTutorial : Service {
    std::string QuestId;  // empty for none
};

}  // namespace Orvex
