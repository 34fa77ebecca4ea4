#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "protocol/Forward.h"

namespace Orvex {

class BoardKit;

// A faction's banner that is made step by step: the pole, the cloth, the pins, and two coats of paint.
class CraftedBanner : public Component {
public:
    static constexpr int kSteps = 5;

    void Paint(Faction::FactionColor faction);
    // So much of it is there.
    void SetSequencePosition(int position);
    int SequencePosition() const { return _position; }
    // Swells for a moment.
    void Glow(float delay);

    void OnCreate() override;

private:
    Inject<BoardKit> _kit;
    std::array<Ref<Node>, kSteps> _parts;
    int _position = 0;
};

}  // namespace Orvex
