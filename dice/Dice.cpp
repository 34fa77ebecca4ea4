/*
 * Lets a finger gather a die, roll it along and throw it. While the die is held, the fixed step
 * runs Carry, which builds up _spin; OnThrown then hands that spin to the rigid body, so the
 * flight continues the roll seen under the finger. The drag and rest states come from ThrownDie,
 * for which IsSlow supplies the measure of rest.
 */
#include "dice/Dice.h"

#include <glm/gtx/quaternion.hpp>

#include "dice/DiceHelper.h"
#include "dice/DiceModels.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/ModelKit.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

Dice::Dice()
    : ThrownDie(
          Grip::Carried,
          {.drag = 0, .spinDrag = 0.6f, .restSeconds = 0.2f, .longest = DiceHelper::DICE_REST_TIMEOUT}) {}

void Dice::OnCreate() {
    _model = _kit->Show(Host(), _kit->Model("die", &DiceModels::Die)).Host();
    _model->SetLocalScale(glm::vec3(kHalf));
    ThrownDie::OnCreate();
    DiceHelper::RotateFaceToCamera(Host(), OrvRandom::Range(0, 5), 0, 1);
}

void Dice::SetColors(const Color& body, const Color& pips) {
    auto& model = *_model->Get<MeshRenderer>();
    model.SetMaterial(_kit->Plain(body));
    model.SetMaterial(_kit->Plain(pips), 1);
}

void Dice::DraggedOverDice(const Ray& ray) {
    constexpr float kReach = 1.7f * kHalf;  // fingers are broad
    const glm::vec3 way = Host().Position() - ray.origin;
    // Removing the part of the way that runs along the ray leaves the shortest offset from ray to
    // die. This holds only for a direction of length 1.
    const glm::vec3 aside = way - ray.direction * glm::dot(way, ray.direction);
    if (glm::length(aside) < kReach) PickUp();
}

void Dice::OnFixedUpdate() {
    if (BeingDragged()) Carry(Loop().clock.fixedStep);
    ThrownDie::OnFixedUpdate();
}

// Under the finger, rolling with it.
void Dice::Carry(float seconds) {
    constexpr float kRoll = 0.25f, kShake = 7;
    const glm::vec3 before = Host().Position();
    Host().SetPosition(_throws->GetOffsetPosition(*_body, 0.05f, 0.05f, 1.8f * kHalf));
    const glm::vec3 speed = (Host().Position() - before) / seconds;
    // The axis (z, 0, -x) is up crossed with the speed, so the die rolls the way it moves.
    // Blending in a fifth per step smooths jerks, and a finger held still leaves the spin drifting
    // towards (7, 3.5, 0), a steady tumble.
    _spin = glm::mix(_spin, glm::vec3(speed.z, 0, -speed.x) * kRoll + glm::vec3(kShake, kShake / 2, 0), 0.2f);
    const float angle = glm::length(_spin) * seconds;
    // Without spin there is no axis, and normalizing a zero vector would give NaN.
    if (angle > 0) Host().SetRotation(glm::angleAxis(angle, glm::normalize(_spin)) * Host().Rotation());
}

void Dice::OnThrown(const glm::vec3&) {
    const auto spin = [] { return OrvRandom::Range(-18.f, 18.f); };
    _body->SetAngularVelocity(_spin + glm::vec3(spin(), spin(), spin()));
    Tossed.Run(*this);
}

void Dice::OnHit(const Collider&, float) {
    if (!IsSettled()) _sound->PlaySfx("hd_dice_land");
}

bool Dice::IsSlow() const {
    const auto isSlow = [](const glm::vec3& speed) {
        // Squared lengths spare a root: a limit of 2 means a speed below about 1.41, for moving
        // and for turning alike.
        return glm::dot(speed, speed) < DiceHelper::RESTING_SQUARE_MAGNITUDE;
    };
    return isSlow(_body->Velocity()) && isSlow(_body->AngularVelocity());
}

void Dice::SetFace(int face, const glm::vec3& place) {
    // Faces count from 1 to 6; 0 wraps round to a huge index, so at() throws for it just as for 7.
    Lay(place, glm::rotation(DiceModels::kFaces.at(size_t(face) - 1), glm::vec3(0, 1, 0)));
}

}  // namespace Orvex
