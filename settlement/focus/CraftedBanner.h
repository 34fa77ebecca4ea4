#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/render/Material.h"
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
    // Its colours grow lighter, until it is dimmed.
    void Glow(float delay);
    void Dim();

    void OnCreate() override;

private:
    void SetLight(float light);

    Inject<BoardKit> _kit;
    std::array<Ref<Node>, kSteps> _parts;
    // Of its own: those of the kit are everybody's.
    std::shared_ptr<Material> _plain, _paint;
    Color _team = kWhite;
    float _light = 0;
    Tween _lighting;
    int _position = 0;
};

}  // namespace Orvex
