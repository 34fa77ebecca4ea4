#pragma once

#include <span>

#include "settlement/scene/SettlementScene.h"

namespace Orvex {

// Leads the player's eye over the board. Each faction's sector is seen from its own side.
class RewardCamera {
public:
    explicit RewardCamera(SettlementScene& scene) : _scene(scene) {}

    // Looks at a place of the board from that direction and distance; without a duration at once.
    void FocusOnPosition(FactionColor faction, const glm::vec3& place, const glm::vec3& direction,
                         float duration) const;
    // Goes as far away as it takes to see all of them, within limits. They stand `viewYOffset` of the
    // screen's height above its middle. Gives back the middle between them.
    glm::vec3 FocusOnTiles(std::span<const HexFaceIndex> tiles, const glm::vec3& direction,
                           float viewYOffset = 0, FactionColor faction = {}) const;
    bool PositionsInView(std::span<const glm::vec3> places) const;

private:
    SettlementScene& _scene;
};

}  // namespace Orvex
