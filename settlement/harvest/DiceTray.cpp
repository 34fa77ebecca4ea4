/*
 * Sets up a walled hexagonal tray with two dice and a coin, throws both dice along a swipe and
 * reads what they show. A swipe becomes a landing point, ThrowData turns that into a velocity for
 * each die, and physics does the rest. The gravity of the shared physics is replaced on creation
 * and given back on destruction.
 */
#include "settlement/harvest/DiceTray.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/physics/Collider.h"
#include "engine/render/Shapes.h"
#include "runtime/math/Random.h"
#include "settlement/harvest/DiceModels.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

static constexpr float kGravity = 60, kCoinRadius = 2.6f;

void DiceTray::OnCreate() {
    _kit->Show(Host(), _kit->Model("tray", &DiceModels::Tray));
    AddWalls();
    PlaceCoin();
    const Color kColors[][2] = {{Rgb(0xD8473F), kWhite}, {Rgb(0xF2B830), Rgb(0x4A3410)}};
    for (size_t i = 0; i < _dice.size(); ++i) {
        Node& node = Host().AddChild("Dice");
        node.SetLocalPosition({i ? 3.f : -3.f, 5, -8});
        node.SetLocalRotation(FromEuler({OrvRandom::Range(0.f, 360.f), OrvRandom::Range(0.f, 360.f), 0}));
        _dice[i] = node.Add<Dice>();
        _dice[i]->SetColors(kColors[i][0], kColors[i][1]);
    }
    // Has to be stored before the next line overwrites it, since OnDestroy restores from here.
    _gravityBefore = _physics->gravity;
    _physics->gravity = {0, -kGravity, 0};
}

void DiceTray::OnDestroy() { _physics->gravity = _gravityBefore; }

void DiceTray::AddWalls() {
    // The box is offset within a node that is itself turned, so one and the same center gives six
    // walls in a ring. Being 4 thick and centered 2 beyond the tray's radius, each has its inner
    // face exactly on that radius.
    const auto add = [this](float turn, glm::vec3 size, glm::vec3 center) {
        Node& side = Host().AddChild("Side");
        side.SetLocalRotation(FromEuler({0, turn, 0}));
        auto& wall = side.Add<Collider>();
        wall.SetBox(size, center);
        wall.SetMaterial(0.5f, 0.35f);
    };
    add(0, {60, 4, 60}, {0, -2, 0});
    for (int side = 0; side < 6; ++side)
        add(60.f * float(side), {30, 60, 4}, {0, 30, DiceModels::kTrayRadius + 2});
}

void DiceTray::PlaceCoin() {
    auto& coin = _kit->Show(Host(), _kit->Model("dice coin", [] {
        return Shapes::Cylinder(kCoinRadius, 0.16f).Paint(Rgb(0xF3C13A));
    }));
    _coin = coin.Host();
    const float angle = OrvRandom::Range(0.f, 6.28f), distance = OrvRandom::Range(0.f, 5.f);
    _coin->SetLocalPosition({std::sin(angle) * distance, 0.1f, std::cos(angle) * distance});
}

// Read asks whether the coin is active, so hiding it also rules out a gold hit.
void DiceTray::TakeCoin() { _coin->SetActive(false); }

void DiceTray::Throw(const SwipeData& swipe) {
    // IsThrown looks at the first die only, which is enough because both are thrown in the same
    // loop below.
    if (!swipe.IsValid || IsThrown()) return;
    constexpr float kNearest = 5, kFarthest = 17, kHeight = 4;
    // Strength 0 throws 5 far, 0.5 throws 11 and 1 throws 17.
    const float distance = glm::mix(kNearest, kFarthest, swipe.RelativeMagnitude);
    const glm::vec3 way = FromEuler({0, swipe.Angle, 0}) * glm::vec3(0, 0, distance);
    for (const auto& die : _dice) {
        const glm::vec3 from = die->Host().LocalPosition();
        // Both dice get the same offset and so keep their distance from each other. At strength
        // 0.5 and angle 0, the one at (-3, 5, -8) aims for (-3, 0, 3).
        auto data = ThrowData::To(from, glm::vec3(from.x, 0, from.z) + way, kHeight, -kGravity);
        // The flight was worked out in the tray's own space; the velocity has to follow the way
        // the tray is turned.
        data.InitialVelocity = Host().Rotation() * data.InitialVelocity;
        const auto spin = [] { return OrvRandom::Range(-18.f, 18.f); };
        die->Throw(data, {spin(), spin(), spin()});
    }
}

DiceTray::Roll DiceTray::Read() const {
    Roll roll{_dice[0]->GetResults(), _dice[1]->GetResults()};
    for (const auto& die : _dice) {
        const glm::vec3 way = die->Host().LocalPosition() - _coin->LocalPosition();
        // Measured flat, without height, from the middle of the die to that of the coin. One die
        // within the coin's radius is enough.
        roll.HitGold |= _coin->Active() && glm::length(glm::vec2(way.x, way.z)) < kCoinRadius;
    }
    return roll;
}

void DiceTray::SetFaces(int first, int second) {
    _dice[0]->SetFace(first, {-4, Dice::kHalf, 6});
    _dice[1]->SetFace(second, {4, Dice::kHalf, 6});
}

std::vector<glm::vec3> DiceTray::Extent() const {
    std::vector<glm::vec3> points;
    for (int side = 0; side < 6; ++side)
        points.push_back(Host().LocalPosition() +
                         FromEuler({0, 60.f * float(side), 0}) * glm::vec3(0, 0, 15));
    return points;
}

}  // namespace Orvex
