#pragma once

#include "dice/IDice.h"
#include "dice/ThrowController.h"
#include "engine/motion/Tween.h"
#include "engine/render/Color.h"
#include "engine/render/TrailRenderer.h"

namespace Engine {
class ModelKit;
}

namespace Orvex {

class SoundManager;

enum class DiceFaceValue { One = 1, Two, Three, Four, Five, Six };

// A die that the player picks up with a finger and throws with a swipe. It stands in something that has a
// ThrowController.
class Dice : public Component, public IDice<DiceFaceValue> {
public:
    static constexpr float kHalf = 2;  // of its edge

    HandlerList<Dice&> PickedUp, Tossed;

    void SetColors(const Color& body, const Color& pips);
    RigidBody& Rigidbody() const override { return *_body; }
    bool BeingDragged() const override { return _isDragged; }
    bool IsThrown() const { return _isThrown; }
    bool IsSettled() const override { return _isSettled; }
    void DraggedOverDice(const Ray& ray) override;
    void SetLeadDiceOffset(const glm::vec3& offset) override { _leadDiceOffset = offset; }
    // The face that looks up.
    DiceFaceValue GetResults() const override;

    // Lies there with that face up.
    void SetFace(int face, const glm::vec3& place);

    void OnCreate() override;
    void OnFixedUpdate() override;

private:
    void PrepareForThrow();
    void Carry(float seconds);
    void OnThrowStarted(const ThrowData& data);
    void OnThrowCompleted();
    void Return();
    void Shuffle();
    void SetLoose(bool loose);
    void Rest(float seconds);

    Inject<ModelKit> _kit;
    Inject<SoundManager> _sound;
    Ref<RigidBody> _body;
    Ref<Collider> _box;
    Ref<Node> _model;
    Ref<TrailRenderer> _trail;
    Ref<ThrowController> _throws;
    Owner _inHand;  // what it hears while it is held
    glm::vec3 _startPosition{0}, _leadDiceOffset{0}, _spin{0};
    Tween _pose, _way;
    float _sinceThrow = 0, _resting = 0;
    bool _isDragged = false, _isThrown = false, _hasCollided = false, _isSettled = false;
};

}  // namespace Orvex
