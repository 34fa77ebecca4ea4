/*
 * Moves the robber's node between places in the world, while its visible part, the pin, hops up
 * and down in its own local space. The first jump starts in the sky, to the side the camera calls
 * right; later ones start wherever the node was left. Leave hides the pin at the end, and the next
 * jump shows it again.
 */
#include "settlement/harvest/RobberJumper.h"

#include "app/widgets/ModelShapes.h"
#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "runtime/media/SoundManager.h"
#include "settlement/scene/BoardKit.h"
#include "world/effects/Effects.h"

namespace Orvex {

void RobberJumper::OnCreate() {
    _pin = _kit->Show(Host(), _kit->Model("robber", &ModelShapes::Robber)).Host();
    _pin->SetLocalPosition({0, 2, 0});  // on top of the tile's number
    _pin->SetActive(false);
}

// Up and to the right of whoever looks.
glm::vec3 RobberJumper::Away(float up, float aside) const {
    const Camera* camera = Camera::Main(Scope());
    return glm::vec3(0, up, 0) + aside * (camera ? camera->Host().Right() : glm::vec3(1, 0, 0));
}

Task<> RobberJumper::JumpToPosition(glm::vec3 place, float seconds) {
    constexpr float kSlam = 0.4f, kHop = 20, kQuake = 3, kRock = 1;
    // The first jump has no place to start from, so it gets one in the sky and three quarters of
    // the time: 1 second becomes 0.75.
    if (!std::exchange(_isPlaced, true)) {
        seconds *= 0.75f;
        Host().SetPosition(place + Away(30, 10));
    }
    _pin->SetActive(true);
    // Counted back from the landing: a jump of 1 second starts the sound after 0.6.
    _sound->PlaySfxDelayed("st_robber_slam", seconds - kSlam);
    // Half the time up and half down again, so the hop is over when the node arrives.
    MoveLocalBy(*_pin, {0, kHop, 0}, seconds / 2).SetLoops(2, Loop::Yoyo);
    co_await Move(Host(), place, seconds).SetEase(Ease::InQuad);
    const Spray dust{
        .colors = {Rgb(0xD9C7A3, 0.6f)}, .count = 24, .speed = 10, .angle = 85, .size = 1.4f, .gravity = 0};
    _effects->Burst(place, dust);
    if (const Camera* camera = Camera::Main(Scope()))
        ShakePosition(camera->Host(), glm::vec3(kQuake), seconds);
    co_await ShakePosition(Host(), glm::vec3(kRock), 1);
}

Task<> RobberJumper::Leave(float up, float aside, float seconds) {
    // When it is already hidden there is neither a sound nor a wait.
    if (!_pin->Active()) co_return;
    _sound->PlaySfx("st_robber_whosh_away");
    co_await Move(Host(), Host().Position() + Away(up, aside), seconds).SetEase(Ease::InQuad);
    _pin->SetActive(false);
}

}  // namespace Orvex
