/*
 * Lets physics decide a throw. The die is kinematic until Throw hands it to the simulation;
 * OnFixedUpdate then watches for rest, and GetResults reads the face that points up, which is
 * final only once the die has settled. SetFace goes round the simulation and lays down a given
 * result.
 */
#include "settlement/harvest/Dice.h"

#include <glm/gtx/quaternion.hpp>

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/physics/Collider.h"
#include "runtime/media/SoundManager.h"
#include "settlement/harvest/DiceModels.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

void Dice::OnCreate() {
    auto& model = _kit->Show(Host(), _kit->Model("die", &DiceModels::Die));
    _model = model.Host();
    _model->SetLocalScale(glm::vec3(kHalf));
    auto& box = Host().Add<Collider>();
    // The box takes the full edge, 4, not half of it.
    box.SetBox(glm::vec3(2 * kHalf));
    box.SetMaterial(0.5f, 0.35f);
    _body = Host().Add<RigidBody>();
    _body->angularDrag = 0.3f;
    _body->SetKinematic(true);
    _body->collisionEntered.Add(*this, [this](Collider&) {
        // Contacts before the throw don't count, or a waiting die could pass for one that has
        // landed.
        _touched |= _thrown;
        if (_thrown && !_settled) _sound->PlaySfx("hd_dice_land");
    });
}

void Dice::SetColors(const Color& body, const Color& pips) {
    auto& model = *_model->Get<MeshRenderer>();
    model.SetMaterial(_kit->Plain(body));
    model.SetMaterial(_kit->Plain(pips), 1);
}

void Dice::Throw(const ThrowData& data, glm::vec3 spin) {
    _thrown = true;
    _body->SetKinematic(false);
    _body->SetVelocity(data.InitialVelocity);
    _body->SetAngularVelocity(spin);
}

// At the top of a bounce it is slow as well, so it has to stay so for a moment.
void Dice::OnFixedUpdate() {
    if (!_thrown || _settled) return;
    constexpr float kRestTimeout = 5, kRestingSquareSpeed = 2, kMoment = 0.2f;
    const float delta = Loop().clock.fixedStep;
    const auto squared = [](glm::vec3 speed) { return glm::dot(speed, speed); };
    // The limits are for squared speeds, so 2 means about 1.4 units per second. Without a contact
    // the die isn't at rest, however slow it is.
    const bool rests = _touched && squared(_body->Velocity()) < kRestingSquareSpeed &&
                       squared(_body->AngularVelocity()) < kRestingSquareSpeed;
    // One fast step starts the count again. At a fixed step of 0.02 seconds it takes about ten
    // slow ones in a row.
    _resting = rests ? _resting + delta : 0;
    // After 5 seconds the die counts as settled even if it still moves, so a wait for it comes to
    // an end.
    _settled = _resting >= kMoment || _sinceThrow > kRestTimeout;
    _sinceThrow += delta;
}

int Dice::GetResults() const {
    const auto height = [this](const glm::vec3& face) { return (Host().Rotation() * face).y; };
    // Turns the face directions with the die and takes the one with the greatest height. The index
    // plus one is the result, so kFaces has to be in the order of the pips.
    return int(std::ranges::max_element(DiceModels::kFaces, {}, height) - DiceModels::kFaces.begin()) + 1;
}

void Dice::SetFace(int face, glm::vec3 place) {
    // Both flags are set so that OnFixedUpdate leaves the die alone.
    _thrown = _settled = true;
    _body->SetKinematic(true);
    Host().SetLocalPosition(place);
    // The shortest turn that brings the face's direction upright. A face outside the table makes
    // at() throw; 0 does too, since it wraps to a huge index.
    Host().SetLocalRotation(glm::rotation(DiceModels::kFaces.at(size_t(face) - 1), glm::vec3(0, 1, 0)));
}

}  // namespace Orvex
