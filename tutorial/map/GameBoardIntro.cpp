/*
 * Keeps the dialog's task waiting until the done button is tapped.
 */
#include "tutorial/map/GameBoardIntro.h"

namespace Orvex {

Task<> GameBoardIntro::Run() { co_await Choice(*_doneButton); }

}  // namespace Orvex
