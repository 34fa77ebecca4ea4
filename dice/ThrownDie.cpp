/*
 * Takes one die through its states: waiting, held, then either back to its place or flying,
 * rolling, and settled or lost. PickUp hands the body to the ThrowController and listens to it
 * through _inHand; what it hears leads to Leave for a throw or to Return for a swipe that was
 * none. From then on physics moves the die, Hit marks the first contact, and OnFixedUpdate decides
 * when the throw is over. _state guards these steps, so it is set before the calls that ask
 * IsThrown.
 */
#include "dice/ThrownDie.h"

#include <glm/gtx/quaternion.hpp>

#include "dice/DiceMinigameAudioController.h"
#include "dice/DiceModels.h"
#include "engine/core/FrameLoop.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/TrailRenderer.h"
#include "engine/ui/CameraTouchLayer.h"
#include "runtime/math/Random.h"

namespace Orvex {

using namespace DiceSounds;

void ThrownDie::OnCreate() {
    _box = Host().Add<Collider>();
    _box->SetBox(glm::vec3(2 * kHalf));
    _box->SetMaterial(0.5f, 0.35f);
    _body = Host().Add<RigidBody>();
    _body->collisionEntered.Add(*this, [this](Collider& other) {
        if (IsThrown()) Hit(other);
    });
    _trail = Host().Create<TrailRenderer>();
    _trail->startWidth = 1.6f * kHalf, _trail->endWidth = 0;
    _trail->startColor.a = 0.35f;
    _throws = Host().GetInParents<ThrowController>();
    SetLoose(false);
    // A carried die gets neither gesture nor mover, which is why SetGrabbable checks both for
    // null.
    if (_grip != Grip::Finger) return;
    _gesture = Host().Add<TransformGesture>();
    _gesture->Started.Add(*this, &ThrownDie::PickUp);
    for (auto* change : {&_gesture->Started, &_gesture->Changed, &_gesture->Completed})
        change->Add(*this, &ThrownDie::RollWithFinger);
    _mover = Host().Add<DragMover>();
}

// Nothing bounces off one that is held.
void ThrownDie::SetLoose(bool isLoose) {
    // A die under a finger stays dynamic even while held, or the torque from RollWithFinger could
    // not turn it. A carried one is kinematic until it is let go.
    _body->SetKinematic(!isLoose && _grip == Grip::Carried);
    _body->useGravity = isLoose;
    _box->SetTrigger(!isLoose);
    _trail->emitting = isLoose;
    for (auto* model : Host().GetAllInChildren<MeshRenderer>()) model->castsShadow = isLoose;
}
void ThrownDie::SetGrabbable(bool isGrabbable) {
    if (_gesture) _gesture->SetEnabled(isGrabbable);
    if (_mover) _mover->SetEnabled(isGrabbable);
    // A thrown die can't be grabbed but keeps its collider, or it would fall through the board.
    _box->SetEnabled(isGrabbable || IsThrown());
}

// --- In the player's hand

void ThrownDie::PickUp() {
    // A die on its way back or already thrown can't be picked up again.
    if (_state != State::Waiting) return;
    _state = State::Held;
    KillTweensOf(&Host());
    // Kept from the first time on, unless Keep has set it before: later pickups may start from
    // elsewhere, and Return needs the same place.
    if (!_place) _place = Host().LocalPosition();
    if (_grip == Grip::Finger) _throws->ClearProjectiles();
    _throws->AddProjectile(*_body);
    _throws->OnThrowStarted.Add(_inHand, [this](const ThrowData& data) {
        // Several carried dice listen to the same controller, so each looks for its own body.
        if (data.Projectile == _body) Leave(data);
    });
    _throws->OnThrowCompleted.Add(_inHand, [this](const ThrowData& data) {
        if (data.Projectile != _body) return;
        if (_grip == Grip::Finger) _throws->ClearProjectiles();
        _body->AddTorque(glm::vec3(5));
        _inHand.EndOwned();
    });
    // A swipe at just the greatest angle sets no target.
    _throws->Swipes().OnSwipeCompleted.Add(_inHand, [this](const SwipeData& swipe) {
        if (!swipe.IsValid || std::abs(swipe.Angle) >= _throws->Targets().maxAngle) _return = Return();
    });
    Fire(DiceShakeSignal{true});
    OnPickedUp();
}

void ThrownDie::RollWithFinger() {
    constexpr float kTorque = 90;
    const glm::vec2 way = _gesture->DeltaPosition();
    // The axes are crossed so that the die rolls along with the finger: a move of (0, 0.5) gives a
    // torque of 45 about x, and a move to the right turns it about negative z.
    if (!IsThrown()) _body->AddTorque({kTorque * way.y, 0, -kTorque * way.x}, ForceMode::Acceleration);
}

Task<> ThrownDie::Return() {
    const float seconds = _grip == Grip::Finger ? 0.1f : 0.2f;
    _state = State::Returning;
    _inHand.EndOwned();
    _throws->ClearProjectiles();
    Fire(DiceShakeSignal{false});
    SetGrabbable(false);
    ThrowController::StopProjectile(*_body);
    CompleteTweensOf(&Host());
    MoveLocal(Host(), *_place, seconds).SetEase(Ease::InOutQuad);
    RotateLocal(Host(), glm::quat(1, 0, 0, 0), seconds).SetEase(Ease::InOutQuad);
    co_await Seconds(seconds);
    // Waiting comes after the whole way back, so PickUp refuses the die until it has arrived.
    _state = State::Waiting;
    SetGrabbable(true);
}

void ThrownDie::Leave(const ThrowData& data) {
    // This has to come before SetGrabbable(false), which would otherwise switch the collider off.
    _state = State::Flying;
    if (board) Host().SetParent(*board, true);
    SetLoose(true);
    SetGrabbable(false);
    Shuffle();
    Fire(DiceShakeSignal{false});
    Fire(DiceTossSignal{glm::length(data.InitialVelocity)});
    OnThrown(data.InitialVelocity);
}

void ThrownDie::Shuffle() {
    const glm::vec3 up(0, 1, 0), face = DiceModels::kFaces.at(size_t(OrvRandom::Range(0, 6)));
    const glm::quat turn = glm::angleAxis(glm::half_pi<float>() * float(OrvRandom::Range(0, 4)), up);
    // The drawn face is turned to where up was, then by 0 to 3 quarter turns about that axis: 6
    // times 4 gives the 24 ways a cube can stand. Multiplied from the right, this happens in the
    // die's own axes, so its outline stays as it was and the faces trade places.
    Host().SetRotation(Host().Rotation() * turn * glm::rotation(face, up));
}

// --- On the board

float ThrownDie::Height() const {
    return (board ? board->ToLocal(Host().Position()) : Host().LocalPosition()).y;
}
size_t ThrownDie::FaceUp() const {
    // Each face's direction is turned into the world, and the one with the greatest y looks up,
    // even if the die leans. Of equal ones the first wins.
    const auto height = [this](const glm::vec3& face) { return (Host().Rotation() * face).y; };
    return size_t(std::ranges::max_element(DiceModels::kFaces, {}, height) - DiceModels::kFaces.begin());
}

void ThrownDie::Hit(const Collider& other) {
    // The first contact alone changes how the die moves; later ones are just passed on to OnHit.
    if (_state == State::Flying) {
        _state = State::Rolling;
        _body->drag = _roll.drag;
        _body->angularDrag = _roll.spinDrag;
        _body->maxDepenetrationVelocity = 5;
        _trail->emitting = false;
    }
    OnHit(other, glm::length(_body->Velocity()));
}

bool ThrownDie::IsSlow() const {
    const glm::vec3 speed = glm::abs(_body->Velocity());
    return speed.x < 0.3f && speed.y <= 0.5f && speed.z < 0.3f;
}

void ThrownDie::OnFixedUpdate() {
    constexpr float kBottom = -100, kMostSpin = 12;
    // However it was shaken, it must not jump off the board.
    const glm::vec3 spin = _body->AngularVelocity();
    // The axis stays and the speed is cut: a spin of 24 is halved to 12. This runs before the
    // state check, so it holds for a die in the hand too.
    if (const float speed = glm::length(spin); speed > kMostSpin)
        _body->SetAngularVelocity(spin * (kMostSpin / speed));
    if (!IsThrown() || IsDone()) return;
    if (Height() < kBottom) return End(State::Lost);
    // At the top of a bounce it is slow as well, so it has to stay so for a moment.
    const float seconds = Loop().clock.fixedStep;
    // One fast step starts the count again. With a step of 0.02 seconds, a rest of 0.1 takes about
    // five slow steps in a row.
    _resting = _state == State::Rolling && IsSlow() ? _resting + seconds : 0;
    _sinceThrow += seconds;
    // A die that still wobbles after the longest time ends as well, but CanRest can hold back both
    // ways.
    if (CanRest() && (_resting >= _roll.restSeconds || _sinceThrow > _roll.longest)) End(State::Settled);
}

void ThrownDie::End(State state) {
    _state = state;
    if (state == State::Lost) ThrowController::StopProjectile(*_body);
    OnDone();
}

// Ends the throw without OnDone: whoever lays the die down knows already. As Settled, it is
// skipped by OnFixedUpdate from then on.
void ThrownDie::Lay(const glm::vec3& place, const glm::quat& pose) {
    KillTweensOf(&Host());
    _inHand.EndOwned();
    _state = State::Settled;
    SetLoose(false);
    Host().SetLocalPosition(place);
    Host().SetLocalRotation(pose);
}

}  // namespace Orvex
