#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"

namespace Orvex::Inventory {
class RewardsProto;
}
namespace Orvex::Resource {
enum ResourceType : int;
}

namespace Orvex {

class PlayerInventoryUpdate;

// What the player wins on the map flies out of the place where it lay, whatever becomes of that meanwhile.
class WorldRewards : public Service {
public:
    // Ends when all of it has arrived. Counts it as well.
    Task<> Fly(const glm::vec3& from, const Inventory::RewardsProto& rewards);
    // For what the server has yet to grant.
    Task<> Show(const glm::vec3& from, const Inventory::RewardsProto& rewards);
    bool IsFlying() const { return _flying > 0; }

private:
    Task<> PopOut(glm::vec3 from, Resource::ResourceType resource);

    Inject<Node> _scene;
    Inject<PlayerInventoryUpdate> _inventory;
    int _flying = 0;
};

}  // namespace Orvex
