#pragma once

namespace Orvex {

class PlayerInventoryUpdate;

// Players build roads from a certain level on.
bool AllowRoads(const PlayerInventoryUpdate& inventory);

}  // namespace Orvex
