#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"
#include "engine/motion/Ease.h"
#include "protocol/Forward.h"

namespace Orvex {

class MapLook;

// What an opened resource center stands on. Its lid is six doors that swing out, and then the heap falls.
class RewardsBox : public Component {
public:
    // The doors have begun to open.
    struct RewardsBoxOpenedSignal {
        const Node& Box;
    };

    // Before the first frame.
    Resource::ResourceType resource{};

    Task<> Open();
    Task<> Close();

    void OnStart() override;

private:
    Task<> Turn(float from, float to, Ease ease);

    Inject<MapLook> _look;
    std::vector<Ref<Node>> _doors;
    Ref<Node> _lid;  // bears the heap while it is closed
};

}  // namespace Orvex
