/*
 * Squashes the bag and plays a sound when an item is collected. While the squash runs, further
 * items are ignored, sound included, unless their signal overrides it.
 */
#include "economy/widgets/OpenInventoryBag.h"

#include "runtime/media/SoundManager.h"

namespace Orvex {

void OpenInventoryBag::OnItemCollected(const UIBagItemCollectedSignal& signal) {
    if (_punch.Running() && !signal.OverridePrevious) return;
    // Must come before scale and place are read: taken in mid-squash, they would become the new
    // rest pose.
    _punch.Complete();
    const glm::vec3 scale = Host().LocalScale();
    const glm::vec2 place = Transform().AnchoredPosition();
    _punch = Sequence(*this)
                 .Append(Scale(Host(), {1.5f * scale.x, 0.8f * scale.x, 1}, 0.1f * scale.x))
                 .Join(MoveAnchored(*this, place + glm::vec2(0, 20), 0.1f))
                 .Append(Scale(Host(), scale, 0.2f))
                 .Join(MoveAnchored(*this, place, 0.2f))
                 .Run();
    if (UseUnscaledTime) _punch.SetUnscaled();
    _sound->PlaySfx("wm_inventory_deposit");
}

}  // namespace Orvex
