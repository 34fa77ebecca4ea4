#pragma once

#include <cstddef>

namespace Orvex::StandIns {

class PlayedGame;

// Signs in as a newcomer for whom that quest of the main story has just come up, with all that those before
// it have brought. They know the opening, and nothing else that is taught.
void TellStory(PlayedGame& game, size_t quest);

}  // namespace Orvex::StandIns
