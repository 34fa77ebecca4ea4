/*
 * Builds two mirrored horns out of view on either side and moves them in and out with tweens. Blow
 * brings them in, then plays the sound and a burst at both mouths; Leave takes them out again and
 * destroys the host node. That ends this component as well, so Leave comes last.
 */
#include "world/objects/placing/PlacementHorns.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"
#include "runtime/media/SoundManager.h"
#include "world/effects/Celebrations.h"
#include "world/looks/MapLook.h"

namespace Orvex {

static constexpr float kOutside = 8, kInside = 4, kHeight = 2.6f, kAway = 22, kMouth = 4.4f;

// Its mouth is up; a banner hangs from it.
static Mesh Horn() {
    // Pairs of radius and height. After the rim at kMouth the line turns back down to the axis at
    // 3.6, which gives the bell an inside.
    constexpr glm::vec2 kProfile[] = {{0.12f, 0},      {0.16f, 2.2f},  {0.34f, 3.4f},
                                      {0.95f, kMouth}, {0.8f, kMouth}, {0, 3.6f}};
    Mesh horn = Shapes::Turned(kProfile, 12);
    horn.Paint(Rgb(0xF2B632));
    // Taken between turning the horn and adding the banner, so that it marks where the banner's
    // triangles begin.
    horn.rangeStarts = {uint32_t(horn.triangles.size())};
    horn.Add(Shapes::Box({1.5f, 1.5f, 0.06f}).Paint(kWhite), glm::translate(glm::mat4(1), {-0.95f, 1.6f, 0}));
    return horn;
}

void PlacementHorns::OnCreate() {
    for (const int side : {0, 1}) {
        const float sign = side ? 1.f : -1.f;
        _horns[side] = _look->Put(Host(), _look->Model(&Horn), Use::Now, _faction);
        _horns[side]->SetLocalPosition({sign * kOutside, kHeight, kAway});
        // Both get the same tilt of 40 degrees. The half turn about the upright axis mirrors it
        // for the left one.
        _horns[side]->SetLocalRotation(FromEuler({0, side ? 0.f : 180.f, 0}) * FromEuler({0, 0, 40}));
        _horns[side]->SetLocalScale(glm::vec3(0.72f));
    }
}

Task<> PlacementHorns::Slide(float distance, Ease ease) {
    Tween last;
    for (const int side : {0, 1}) {
        const glm::vec3 to(side ? distance : -distance, kHeight, kAway);
        last = MoveLocal(*_horns[side], to, 0.5f).SetEase(ease);
    }
    // Both tweens start together and last half a second, so waiting for the second covers the
    // first.
    co_await last;
}

Task<> PlacementHorns::Blow() {
    co_await Slide(kInside, Ease::OutBack);
    _sound->PlaySfx("gn_trumpet_success_confetti");
    // The mouth is given in the horn's own space, so ToWorld brings in its tilt, scale and present
    // place.
    for (const Ref<Node>& horn : _horns) {
        JuiceVFX burst{.at = horn->ToWorld({0, kMouth, 0}), .size = 0.4f};
        Play(*_effects, std::move(burst));
    }
    co_await Seconds(0.5f);
}

Task<> PlacementHorns::Leave() {
    co_await Slide(kOutside, Ease::InBack);
    Host().Destroy();
}

}  // namespace Orvex
