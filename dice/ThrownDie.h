#pragma once

#include "dice/ThrowController.h"
#include "engine/core/Task.h"

namespace Engine {
class Collider;
class DragMover;
class TrailRenderer;
class TransformGesture;
}  // namespace Engine

namespace Orvex {

// A die between the player's hand and where it comes to rest: held and flicked, back in its place after a
// flick that was no throw, in the air, on the board. How it looks and what it brings, each game adds; what it
// looks like is there before `ThrownDie::OnCreate`. It stands in something that has a ThrowController.
class ThrownDie : public Component {
public:
    static constexpr float kHalf = 2;  // of its edge
    enum class State : uint8_t { Waiting, Held, Returning, Flying, Rolling, Settled, Lost };

    Ref<Node> board;  // it belongs to that from the throw on; without one it stays where it is

    State Now() const { return _state; }
    bool IsThrown() const { return _state >= State::Flying; }
    // It lies still, or is gone for good. Every thrown die ends so, whatever holds it up.
    bool IsDone() const { return _state >= State::Settled; }
    RigidBody& Body() const { return *_body; }
    // Of DiceModels::kFaces, the one that looks up.
    size_t FaceUp() const;
    void SetGrabbable(bool isGrabbable);

    void OnCreate() override;
    void OnFixedUpdate() override;

protected:
    // A finger drags the one that it takes; several at once are picked up and moved by whoever carries them.
    enum class Grip : uint8_t { Finger, Carried };
    // How it rolls once it has hit something, when that counts as its rest, and when it ends at the latest.
    struct Roll {
        float drag, spinDrag, restSeconds, longest;
    };
    static constexpr Roll kRoll{.drag = 1.5f, .spinDrag = 1, .restSeconds = 0.1f, .longest = 8};
    explicit ThrownDie(Grip grip = Grip::Finger, const Roll& roll = kRoll) : _grip(grip), _roll(roll) {}

    void PickUp();
    // Any face may be where any other was, so that how it was held decides nothing.
    void Shuffle();
    virtual void OnPickedUp() {}
    virtual void OnThrown(const glm::vec3& /*velocity*/) {}
    virtual void OnHit(const Collider& /*other*/, float /*speed*/) {}
    virtual void OnDone() {}
    virtual bool IsSlow() const;
    virtual bool CanRest() const { return true; }

    float Height() const;  // above the board
    // Where it goes after a flick that was no throw; else to where it was picked up.
    void Keep(const glm::vec3& place) { _place = place; }
    // It lies there, and that was its throw.
    void Lay(const glm::vec3& place, const glm::quat& pose);

    Ref<RigidBody> _body;
    Ref<ThrowController> _throws;
    Ref<TrailRenderer> _trail;

private:
    void SetLoose(bool isLoose);
    void RollWithFinger();
    Task<> Return();
    void Leave(const ThrowData& data);
    void Hit(const Collider& other);
    void End(State state);

    const Grip _grip;
    const Roll _roll;
    Ref<Collider> _box;
    Ref<TransformGesture> _gesture;
    Ref<DragMover> _mover;
    Owner _inHand;  // what it hears while it is held
    std::optional<glm::vec3> _place;
    Task<> _return;
    float _resting = 0, _sinceThrow = 0;
    State _state = State::Waiting;
};

}  // namespace Orvex
