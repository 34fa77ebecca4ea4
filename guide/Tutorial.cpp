/*
 * Keeps and logs where the running lesson stands; a state reported twice in a row is logged once.
 */
#include "guide/Tutorial.h"

#include "engine/core/Log.h"
#include "guide/TutorialState.h"

namespace Orvex {

void Tutorial::At(TutorialState state) {
    if (_state == state) return;
    const std::string before = _state ? EnumText(*_state) : "";
    Log::Info("Changing state from : " + before + " to " + EnumText(state));
    _state = state;
}

}  // namespace Orvex
