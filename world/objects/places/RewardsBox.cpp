/*
 * Builds a six-sided box out of a base, six doors and a collider as its lid, and swings the doors
 * open and shut. OnStart reads resource for the color of the doors and fills _doors and _lid, so
 * it has to run before Open or Close.
 */
#include "world/objects/places/RewardsBox.h"

#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/render/Shapes.h"
#include "world/looks/MapLook.h"

namespace Orvex {

using namespace MapModels;

// The same outline as the step and the tile that it takes the place of.
static Mesh Bottom(float radius) {
    Mesh base = Shapes::HexPrism(radius + 1.3f, kStepHeight).Paint(Rgb(0xFFF6E3));
    return std::move(base.Add(Shapes::HexPrism(radius, kStepHeight + 0.1f).Paint(Rgb(0x4A3B32))));
}
static Mesh Door(int color) {
    // The wedge is a triangle with equal sides of kPlaceRadius and its hinge at the origin. For a
    // radius of 10 it is 10 wide and about 8.66 deep, and six of them fill the hexagon.
    const float half = kPlaceRadius / 2;
    const glm::vec2 wedge[] = {{-half, 0}, {0, -half * std::sqrt(3.f)}, {half, 0}};
    return std::move(Shapes::FromPolygon(wedge, kTileHeight).Paint(Rgb(uint32_t(color))));
}
static glm::quat Facing(size_t door) { return FromEuler({0, 60.f * float(door), 0}); }

void RewardsBox::OnStart() {
    _look->Put(Host(), _look->Model(&Bottom, kPlaceRadius), Use::Now);
    for (size_t i = 0; i < 6; ++i) {  // hinged at the outer edge
        Node& door = _look->Put(Host(), _look->Model(&Door, int(GroundOf(resource))), Use::Now);
        door.SetLocalPosition(Facing(i) * glm::vec3(0, 0, kPlaceRadius / 2 * std::sqrt(3.f)) +
                              glm::vec3(0, kStepHeight, 0));
        door.SetLocalRotation(Facing(i));
        _doors.push_back(door);
    }
    _lid = Host().AddChild("Lid");
    // The box is 1 high and its middle lies 0.5 below the top of the doors, so the heap rests
    // level with them.
    _lid->Add<Collider>().SetBox({kPlaceRadius * 2, 1, kPlaceRadius * 2},
                                 {0, kStepHeight + kTileHeight - 0.5f, 0});
    Host().AddChild("Ground").Add<Collider>().SetBox({400, 2, 400}, {0, -1, 0});
}

Task<> RewardsBox::Turn(float from, float to, Ease ease) {
    co_await Animate(*this, from, to, 0.5f, [this](float angle) {
        // The swing is applied before the facing, so each door turns about its own hinge and not
        // about an axis they share.
        for (size_t i = 0; i < _doors.size(); ++i)
            _doors[i]->SetLocalRotation(Facing(i) * FromEuler({angle, 0, 0}));
    }).SetEase(ease);
}

Task<> RewardsBox::Open() {
    // The lid stops bearing the heap before the doors move. Close puts it back only when they are
    // shut.
    _lid->SetActive(false);
    Fire(RewardsBoxOpenedSignal{Host()});
    co_await Turn(0, 125, Ease::OutBack);
}

Task<> RewardsBox::Close() {
    co_await Turn(125, 0, Ease::InCubic);
    _lid->SetActive(true);
}

}  // namespace Orvex
