/*
 * Builds a chest out of two nodes, a body with a lock and a lid that hangs on it, and moves them.
 * OnCreate has to run first, as Drop and Open work on the nodes it makes. As the lid is a child of
 * the chest, it falls and shakes along with it.
 */
#include "progression/levels/LootBox.h"

#include "app/widgets/ChestModel.h"
#include "app/widgets/ModelShapes.h"
#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "runtime/media/SoundManager.h"
#include "world/effects/Celebrations.h"
#include "world/looks/MapLook.h"

namespace Orvex {

static Mesh ChestWithLock() {
    Mesh chest = ModelShapes::Chest();
    // What is added from here on forms a range of its own, so that the lock can be coloured apart
    // from the chest.
    chest.rangeStarts = {uint32_t(chest.triangles.size())};
    chest.Add(ModelShapes::Box(0.16f, 0.17f, 0.04f, 0xFFFFFF), ModelShapes::At(0, 0.23f, -0.24f));
    return chest;
}

void LootBox::OnCreate() {
    _chest = _look->Put(Host(), _look->Model(&ChestWithLock), Use::Now, _faction);
    _lid = _look->Put(*_chest, _look->Model(&ModelShapes::ChestLid), Use::Now);
    _lid->SetLocalPosition(ModelShapes::kChestHinge);
}

Task<> LootBox::Drop() {
    constexpr glm::vec3 kHigh{0, 4, 0};
    // OutBounce first touches its end after 1 / 2.75, or about 0.36, of its time: here the sound
    // comes after 0.25 seconds.
    constexpr float kSeconds = 0.7f, kUntilItLands = 0.36f * kSeconds;
    _chest->SetLocalPosition(kHigh);
    _sound->PlaySfxDelayed("st_grow_hex_falling", kUntilItLands);
    co_await MoveLocal(*_chest, {0, 0, 0}, kSeconds).SetEase(Ease::OutBounce);
}

Task<> LootBox::Open() {
    co_await PunchRotation(*_chest, {0, 0, 7}, 0.4f);
    JuiceVFX burst{.at = _lid->Position(), .size = 0.3f};
    Play(*_effects, std::move(burst));
    co_await RotateLocal(*_lid, FromEuler({112, 0, 0}), 0.4f).SetEase(Ease::OutBack);
}

}  // namespace Orvex
