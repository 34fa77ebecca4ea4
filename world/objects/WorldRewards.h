#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Orvex {

// What the player wins on the map flies out of the place where it lay, whatever becomes of that meanwhile;
// what comes from nowhere in particular, out of the player's figure.
class WorldRewards : public Service {
public:
    // Ends when all of it has arrived.
    Task<> Fly(const glm::vec3& from, const Inventory::RewardsProto& rewards);
    bool IsFlying() const { return _flying > 0; }

    void OnCreate() override;

private:
    Task<> PopOut(glm::vec3 from, Resource::ResourceType resource);

    Inject<Node> _scene;
    int _flying = 0;
};

}  // namespace Orvex
