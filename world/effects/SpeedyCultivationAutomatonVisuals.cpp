/*
 * Builds a small machine from painted shapes and moves it between a place in the air and the
 * ground. SetCharging flips a flag; OnUpdate turns that flag into _charged, a share from 0 to 1,
 * and takes height and wheel speed from it. Despawn sets _isLeaving, after which OnUpdate no
 * longer writes the position and the tweens have it to themselves, until the last one destroys the
 * host.
 */
#include "world/effects/SpeedyCultivationAutomatonVisuals.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/render/Shapes.h"
#include "runtime/math/Billboard.h"
#include "runtime/media/SoundManager.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/looks/MapLook.h"

namespace Orvex {

namespace {

struct Builder {
    Mesh mesh;
    Builder& Put(Mesh part, const Color& color, glm::vec3 at, glm::vec3 turn = glm::vec3(0)) {
        // Turns the part around its own origin first and moves it afterwards. The other way round,
        // the turn would swing it around the middle of the model.
        mesh.Add(part.Paint(color), glm::translate(glm::mat4(1), at) * glm::mat4_cast(FromEuler(turn)));
        return *this;
    }
};
constexpr Color kSea = Rgb(0x2C86B4), kGold = Rgb(0xF2B632), kDark = Rgb(0x5E4636), kCream = Rgb(0xFFF6E3);

// A barrel on three legs, with two eyes and two arms.
Mesh Body() {
    const glm::vec2 barrel[] = {{0.5f, 0}, {1.5f, 0.7f}, {1.7f, 2}, {1.2f, 3}, {0, 3.2f}};
    const glm::vec2 hoop[] = {{1.6f, 0}, {1.75f, 0.2f}, {1.6f, 0.4f}};
    Builder b;
    b.Put(Shapes::Turned(barrel, 10, false), kSea, {0, 0.9f, 0})
        .Put(Shapes::Turned(hoop, 10, false), kGold, {0, 2.3f, 0})
        .Put(Shapes::Cylinder(0.3f, 0.9f, 8), kDark, {0, 4, 0});
    for (const float side : {-1.f, 1.f})
        b.Put(Shapes::Sphere(0.42f, 8), kCream, {side * 0.62f, 3.1f, -1.2f})
            .Put(Shapes::Sphere(0.2f, 6), kDark, {side * 0.62f, 3.1f, -1.56f})
            .Put(Shapes::Box({0.4f, 0.4f, 1.6f}), kGold, {side * 1.7f, 2, -0.6f}, {20, side * 12, 0});
    // Three legs, 120 degrees apart. The same angle carries a leg around the middle and turns it
    // to face that way, so all of them lean alike.
    for (const float turn : {60.f, 180.f, 300.f})
        b.Put(Shapes::Box({0.4f, 1.5f, 0.4f}), kDark, FromEuler({0, turn, 0}) * glm::vec3(0, 0.7f, 1.1f),
              {-20, turn, 0});
    // A member of a local isn't moved by a plain return, which would copy the whole mesh.
    return std::move(b.mesh);
}
Mesh Wheel() {
    Builder b;
    b.Put(Shapes::Cylinder(0.9f, 0.5f, 10), kDark, {});
    for (float turn = 0; turn < 360; turn += 60)
        b.Put(Shapes::Box({0.7f, 0.4f, 1.9f}), kGold, FromEuler({0, turn, 0}) * glm::vec3(0, 0.25f, 1.6f),
              {0, turn, 0});
    return std::move(b.mesh);
}

}  // namespace

void SpeedyCultivationAutomatonVisuals::OnCreate() {
    constexpr float kSeconds = 0.5f;
    _look->Put(Host(), _look->Model(&Body), Use::Now);
    _wheel = _look->Put(Host(), _look->Model(&Wheel), Use::Now);
    _wheel->SetLocalPosition({0, 4.8f, 0});
    _anchor = Host().AddChild("CooldownMarker");
    _anchor->SetLocalPosition({0, 0, 1.6f});  // held from behind
    Host().Add<CameraRotatingBillboard>();
    // Starts at a hundredth of its size and pops up to full size, a little beyond it on the way.
    Host().SetLocalScale(glm::vec3(0.01f));
    Scale(Host(), glm::vec3(1), kSeconds).SetEase(Ease::OutBack);
}

void SpeedyCultivationAutomatonVisuals::SetCharging(bool charging) {
    // The exchange gives back the old value, so the sound comes with a change in either direction
    // and not when the same state is set again.
    if (std::exchange(_isCharging, charging) != charging)
        _sound->PlaySfx("wm_speedy_cultivation_land", &Host());
}

void SpeedyCultivationAutomatonVisuals::OnUpdate() {
    constexpr float kWaySeconds = 1.2f, kFastest = 420, kSlowest = 60;  // degrees a second
    constexpr glm::vec3 kGround{0, MapModels::kTileHeight, 0};
    constexpr float kEarshot = 60;  // of the player
    const float delta = Loop().clock.delta;
    // Runs up or down by the same steps, so a change halfway turns back from where it is. After
    // 0.6 of 1.2 seconds it is 0.5, and so is the eased value.
    _charged = glm::clamp(_charged + (_isCharging ? delta : -delta) / kWaySeconds, 0.f, 1.f);
    const float landed = Evaluate(Ease::InOutSine, _charged), time = Loop().clock.GameTime();
    const glm::vec3 air(6, (_useHigherElevation ? 13 : 8) + 0.5f * std::sin(time * 2), 0);
    if (!_isLeaving) Host().SetLocalPosition(glm::mix(air, kGround, landed));
    const float turn = glm::mix(kFastest, kSlowest, landed) * delta;
    _wheel->SetLocalRotation(_wheel->LocalRotation() * FromEuler({0, turn, 0}));
    // Without a player there is no distance to measure, and it hums.
    Hum(!_player || glm::distance(_player->Host().Position(), Host().Position()) < kEarshot);
}

void SpeedyCultivationAutomatonVisuals::Despawn() {
    constexpr float kSeconds = 1, kChargingSeconds = 5, kHeight = 16;
    if (std::exchange(_isLeaving, true)) return;
    // The tweens take the last second: while charging they wait 5 - 1 = 4 seconds, otherwise 0.
    const float wait = (_isCharging ? kChargingSeconds : kSeconds) - kSeconds;
    MoveLocalBy(Host(), {0, kHeight, 0}, kSeconds).SetEase(Ease::InCubic).SetDelay(wait);
    Scale(Host(), glm::vec3(0.01f), kSeconds).SetEase(Ease::InCubic).SetDelay(wait).OnComplete([this] {
        Host().Destroy();
    });
}

void SpeedyCultivationAutomatonVisuals::OnDisable() { Hum(false); }

void SpeedyCultivationAutomatonVisuals::Hum(bool hums) {
    static constexpr char kLoopSfx[] = "wm_speedy_cultivation_loop";
    // OnUpdate calls this each frame; without the check the loop would be started again every
    // time.
    if (std::exchange(_hums, hums) == hums) return;
    hums ? _sound->PlaySfx(kLoopSfx, &Host()) : _sound->StopSfx(kLoopSfx, &Host());
}

}  // namespace Orvex
