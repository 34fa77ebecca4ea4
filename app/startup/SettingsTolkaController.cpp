/*
 * Models a sheep's head out of coloured spheres in a small scene of its own and shows it as a
 * picture. Touches set a target rotation, OnUpdate turns the head smoothly towards it, and
 * DrawHead renders into the texture only when the head's transform has changed since the last
 * time.
 */
#include "app/startup/SettingsTolkaController.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

namespace {

constexpr float kCameraDistance = 10;

// Looks along its forward axis.
Mesh Head() {
    Mesh head;
    // The scale applies before the move, so a ball is squashed about its own centre: the face,
    // radius 1 and 1.2 times as tall, reaches from -1.35 to 1.05 in height.
    const auto ball = [&](uint32_t color, float radius, glm::vec3 at, glm::vec3 scale = glm::vec3(1)) {
        head.Add(Shapes::Sphere(radius, 32).Paint(Rgb(color)),
                 glm::scale(glm::translate(glm::mat4(1), at), scale));
    };
    constexpr uint32_t kWool = 0xFFFDF6, kFace = 0x4A3F47, kCheek = 0xE79A9A;
    ball(kWool, 1.5f, {0, 0.25f, -0.6f});
    ball(kFace, 1, {0, -0.15f, 0.35f}, {0.95f, 1.2f, 0.95f});
    const glm::vec3 curls[] = {{-0.75f, 0.95f, 0.35f}, {0, 1.2f, 0.5f},       {0.75f, 0.95f, 0.35f},
                               {-1.2f, 0.5f, -0.2f},   {1.2f, 0.5f, -0.2f},   {-0.5f, 1.45f, -0.3f},
                               {0.5f, 1.45f, -0.3f},   {-1.1f, -0.5f, -0.6f}, {1.1f, -0.5f, -0.6f}};
    for (const glm::vec3& curl : curls) ball(kWool, 0.55f, curl);
    // Ears, eyes, pupils, cheeks and nostrils are mirrored by the sign. The pupils reach to a
    // depth of 1.38 and the whites only to 1.31, so they stand out.
    for (float side : {-1.f, 1.f}) {
        ball(kFace, 0.42f, {side * 1.45f, 0.1f, 0.1f}, {1.4f, 0.7f, 0.6f});
        ball(0xFFFFFF, 0.3f, {side * 0.42f, 0.12f, 1.1f}, {1, 1.15f, 0.7f});
        ball(0x1E1A22, 0.15f, {side * 0.4f, 0.1f, 1.29f}, {1, 1.2f, 0.6f});
        ball(kCheek, 0.15f, {side * 0.62f, -0.45f, 1.05f}, {1, 0.8f, 0.5f});
        ball(0x2B2430, 0.07f, {side * 0.14f, -0.5f, 1.31f});
    }
    return head;
}

}  // namespace

SettingsTolkaController::SettingsTolkaController() : _scope(Loop(), &Scope()) {
    // A renderer of its own keeps this light and these nodes apart from the game's scene.
    _scope.Single<SceneRenderer>();
    auto& environment = _scope.Get<SceneRenderer>().environment;
    environment.ambientSky = Rgb(0xB4BCCB);
    environment.ambientGround = Rgb(0x8F8782);
    _studio = Node::MakeRoot(_scope, "Tolka");
    _studio->Create<Light>().Host().SetLocalRotation(FromEuler({38, 205, 0}));

    auto& head = _studio->Create<MeshRenderer>();
    head.mesh = std::make_shared<Mesh>(Head());
    head.SetMaterial(Material::Lit(kWhite));
    head.castsShadow = false;
    _head = head.Host();

    _camera = _studio->Create<Camera>();
    _camera->Host().SetLocalPosition({0, 0, kCameraDistance});
    _camera->Host().LookAt({0, 0, 0});
    _camera->fieldOfView = 26;
    // Matches the square texture that DrawHead creates.
    _camera->fixedAspect = 1;
    _camera->clear = Camera::Clear::Color;
    _camera->background = kClear;
    _camera->SetEnabled(false);  // draws when there is something new to see
    _targetRotation = _head->LocalRotation();
}

void SettingsTolkaController::OnCreate() { Loop().draw.Add(*this, &SettingsTolkaController::DrawHead); }

void SettingsTolkaController::Math(float x, float y) {
    const Rect area = Transform().WorldArea();
    // From 0 to 1 within the picture and beyond that outside, so touches elsewhere on the screen
    // steer the head too. The lower bound of 1 avoids a division by zero before layout.
    const glm::vec2 point =
        (glm::vec2(x, y) - area.Min()) / glm::max(glm::vec2(area.width, area.height), 1.f);
    const glm::vec3 finger = _camera->ViewportToWorld({point, Distance});
    // LookAt works on the node itself, so the head is turned, read and put back; the visible turn
    // is left to OnUpdate.
    const glm::quat before = _head->LocalRotation();
    _head->LookAt(finger);
    _targetRotation = _head->LocalRotation() * FromEuler({0, 0, -Offset});
    _head->SetLocalRotation(before);
}

void SettingsTolkaController::OnUpdate() {
    // With several fingers down, the last in the list sets the target.
    for (const Touch& touch : _ui.input->Touches()) Math(touch.position.x, touch.position.y);
    // Makes the speed independent of the frame rate: one step at 30 frames per second covers 0.208
    // of the way, as do two steps of 0.11 at 60.
    const float part = 1 - std::exp(-Smooth * Loop().clock.realDelta);
    // A quaternion and its negative are the same rotation, hence the absolute value. Within about
    // half a degree the head stops, so its version rests and DrawHead has nothing to do.
    if (std::abs(glm::dot(Rotation(), _targetRotation)) < 0.99999f)
        _head->SetLocalRotation(glm::slerp(Rotation(), _targetRotation, part));
}

void SettingsTolkaController::DrawHead() {
    if (!IsLive()) return;
    const uint32_t version = _head->TransformVersion();
    if (_picture && version == _drawn) return;
    _drawn = version;
    if (!_picture) SetTexture(_picture = Texture::CreateTarget({512, 512}, 4));
    _scope.Get<SceneRenderer>().Draw(*_camera, *_picture);
}

}  // namespace Orvex
