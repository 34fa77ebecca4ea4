#pragma once

#include "dice/IDice.h"
#include "dice/ThrownDie.h"
#include "engine/motion/Tween.h"
#include "engine/render/Color.h"

namespace Engine {
class ModelKit;
}

namespace Orvex {

class SoundManager;

enum class DiceFaceValue { One = 1, Two, Three, Four, Five, Six };

// One of the dice of a settlement, which a finger gathers on its way and throws together with a swipe.
class Dice : public ThrownDie, public IDice<DiceFaceValue> {
public:
    Dice();

    HandlerList<Dice&> PickedUp, Tossed;

    void SetColors(const Color& body, const Color& pips);
    RigidBody& Rigidbody() const override { return *_body; }
    bool BeingDragged() const override { return Now() == State::Held; }
    bool IsSettled() const override { return IsDone(); }
    void DraggedOverDice(const Ray& ray) override;
    void SetLeadDiceOffset(const glm::vec3& offset) override { _leadDiceOffset = offset; }
    // The face that looks up.
    DiceFaceValue GetResults() const override { return DiceFaceValue(FaceUp() + 1); }

    // Lies there with that face up.
    void SetFace(int face, const glm::vec3& place);

    void OnCreate() override;
    void OnFixedUpdate() override;

protected:
    void OnPickedUp() override { PickedUp.Run(*this); }
    void OnThrown(const glm::vec3& velocity) override;
    void OnHit(const Collider& other, float speed) override;
    bool IsSlow() const override;

private:
    void Carry(float seconds);

    Inject<ModelKit> _kit;
    Inject<SoundManager> _sound;
    Ref<Node> _model;
    glm::vec3 _leadDiceOffset{0}, _spin{0};
};

}  // namespace Orvex
