#pragma once

namespace Orvex::StandIns {

class GameWorld;

// People who live in the world without a client: they answer whoever waits for them, and now and then do
// something of their own. Whoever calls this lets them live on until now.
void LiveOn(GameWorld& world);

}  // namespace Orvex::StandIns
