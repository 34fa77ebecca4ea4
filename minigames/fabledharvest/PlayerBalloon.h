#pragma once

#include "engine/core/Component.h"
#include "protocol/Forward.h"

namespace Orvex {

class BoardKit;

// Somebody who plays along, in a balloon over the island while the camera comes down.
class PlayerBalloon : public Component {
public:
    // The player's own has a name and stays where it is; the others drift and turn.
    void Show(const Core::ClientPlayerProto& player, bool isOwn, float delay);

    void OnUpdate() override;

private:
    Inject<BoardKit> _kit;
    float _float = 0, _spin = 0;
};

}  // namespace Orvex
