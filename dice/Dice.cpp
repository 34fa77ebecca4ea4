#include "dice/Dice.h"

#include <glm/gtx/quaternion.hpp>

#include "dice/DiceHelper.h"
#include "dice/DiceMinigameAudioController.h"
#include "dice/DiceModels.h"
#include "engine/core/FrameLoop.h"
#include "engine/physics/Collider.h"
#include "engine/render/ModelKit.h"
#include "runtime/data/Layers.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

using namespace DiceSounds;

void Dice::OnCreate() {
    _model = _kit->Show(Host(), _kit->Model("die", &DiceModels::Die)).Host();
    _model->SetLocalScale(glm::vec3(kHalf));
    _box = Host().Add<Collider>();
    _box->SetBox(glm::vec3(2 * kHalf));
    _box->SetMaterial(0.5f, 0.35f);
    _body = Host().Add<RigidBody>();
    _body->angularDrag = 0.6f;
    _body->collisionEntered.Add(*this, [this](Collider&) {
        _hasCollided |= _isThrown;
        if (_isThrown && !_isSettled) _sound->PlaySfx("hd_dice_land");
    });
    _trail = Host().Create<TrailRenderer>();
    _trail->startWidth = 1.6f * kHalf, _trail->endWidth = 0;
    _trail->startColor.a = 0.35f;
    _trail->seconds = 0.25f;
    SetLoose(false);
    _throws = Host().GetInParents<ThrowController>();
    _pose = DiceHelper::RotateFaceToCamera(Host(), OrvRandom::Range(0, 5), 0, 1);
}

void Dice::SetColors(const Color& body, const Color& pips) {
    auto& model = *_model->Get<MeshRenderer>();
    model.SetMaterial(_kit->Plain(body));
    model.SetMaterial(_kit->Plain(pips), 1);
}

// Held ones are moved, and nothing bounces off them.
void Dice::SetLoose(bool loose) {
    _body->SetKinematic(!loose);
    _box->SetTrigger(!loose);
    _trail->emitting = loose;
    _model->Get<MeshRenderer>()->castsShadow = loose;
}

void Dice::DraggedOverDice(const Ray& ray) {
    constexpr float kReach = 1.7f * kHalf;  // fingers are broad
    const glm::vec3 way = Host().Position() - ray.origin;
    const glm::vec3 aside = way - ray.direction * glm::dot(way, ray.direction);
    if (glm::length(aside) < kReach && !_isDragged && !_isThrown && !_way.Running()) PrepareForThrow();
}

void Dice::PrepareForThrow() {
    _isDragged = true;
    PickedUp.Run(*this);
    Fire(DiceShakeSignal{true});
    _pose.Kill();
    _startPosition = Host().Position();
    _throws->AddProjectile(*_body);
    _throws->OnThrowStarted.Add(_inHand, [this](const ThrowData& data) {
        if (data.Projectile == _body) OnThrowStarted(data);
    });
    _throws->OnThrowCompleted.Add(_inHand, [this](const ThrowData& data) {
        if (data.Projectile == _body) OnThrowCompleted();
    });
    _throws->Swipes().OnSwipeCompleted.Add(_inHand, [this](const SwipeData& swipe) {
        if (!swipe.IsValid) Return();
    });
}

void Dice::OnFixedUpdate() {
    const float seconds = Loop().clock.fixedStep;
    if (_isDragged) Carry(seconds);
    if (_isThrown && !_isSettled) Rest(seconds);
}

// Under the finger, rolling with it.
void Dice::Carry(float seconds) {
    constexpr float kRoll = 0.25f, kShake = 7;
    const glm::vec3 before = Host().Position();
    Host().SetPosition(_throws->GetOffsetPosition(*_body, 0.05f, 0.05f, 1.8f * kHalf));
    const glm::vec3 speed = (Host().Position() - before) / seconds;
    _spin = glm::mix(_spin, glm::vec3(speed.z, 0, -speed.x) * kRoll + glm::vec3(kShake, kShake / 2, 0), 0.2f);
    const float angle = glm::length(_spin) * seconds;
    if (angle > 0) Host().SetRotation(glm::angleAxis(angle, glm::normalize(_spin)) * Host().Rotation());
}

void Dice::Return() {
    _isDragged = false;
    _throws->ClearProjectiles();
    _way = Move(Host(), _startPosition, 0.2f).SetEase(Ease::InOutQuad);
    _pose = RotateLocal(Host(), glm::quat(1, 0, 0, 0), 0.2f).SetEase(Ease::InOutQuad);
    Fire(DiceShakeSignal{false});
    _inHand.EndOwned();
}

// Any face may be where any other was, so that how it was held decides nothing.
void Dice::Shuffle() {
    const glm::vec3 up(0, 1, 0), face = DiceModels::kFaces.at(size_t(OrvRandom::Range(0, 6)));
    const glm::quat turn = glm::angleAxis(glm::half_pi<float>() * float(OrvRandom::Range(0, 4)), up);
    Host().SetRotation(Host().Rotation() * turn * glm::rotation(face, up));
}

void Dice::OnThrowStarted(const ThrowData& data) {
    _isThrown = true;
    _isDragged = false;
    SetLoose(true);
    Shuffle();
    const auto spin = [] { return OrvRandom::Range(-18.f, 18.f); };
    _body->SetAngularVelocity(_spin + glm::vec3(spin(), spin(), spin()));
    Fire(DiceShakeSignal{false});
    Fire(DiceTossSignal{glm::length(data.InitialVelocity)});
    Tossed.Run(*this);
}
void Dice::OnThrowCompleted() {
    _body->AddTorque(glm::vec3(5));
    _inHand.EndOwned();
}

// At the top of a bounce it is slow as well, so it has to stay so for a moment.
void Dice::Rest(float seconds) {
    constexpr float kMoment = 0.2f;
    const auto isSlow = [](const glm::vec3& speed) {
        return glm::dot(speed, speed) < DiceHelper::RESTING_SQUARE_MAGNITUDE;
    };
    const bool rests = _hasCollided && isSlow(_body->Velocity()) && isSlow(_body->AngularVelocity());
    _resting = rests ? _resting + seconds : 0;
    _isSettled = _resting >= kMoment || _sinceThrow > DiceHelper::DICE_REST_TIMEOUT;
    _sinceThrow += seconds;
    if (_isSettled) _trail->emitting = false;
}

DiceFaceValue Dice::GetResults() const {
    const auto height = [this](const glm::vec3& face) { return (Host().Rotation() * face).y; };
    return DiceFaceValue(std::ranges::max_element(DiceModels::kFaces, {}, height) -
                         DiceModels::kFaces.begin() + 1);
}

void Dice::SetFace(int face, const glm::vec3& place) {
    _isThrown = _isSettled = true;
    SetLoose(false);
    _pose.Kill();
    Host().SetLocalPosition(place);
    Host().SetLocalRotation(glm::rotation(DiceModels::kFaces.at(size_t(face) - 1), glm::vec3(0, 1, 0)));
}

}  // namespace Orvex
