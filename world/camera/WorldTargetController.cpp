/*
 * Switches the followed target and tells the old one, the new one and any listeners, in that
 * order.
 */
#include "world/camera/WorldTargetController.h"

namespace Orvex {

Node* WorldTargetController::Followed() const {
    return _temporary ? _temporary.Get() : _active ? &_active->WorldTransform() : nullptr;
}

void WorldTargetController::ActivateTarget(IWorldTarget* target) {
    _temporary = nullptr;
    if (!target || target == _active) return;
    if (!_initial) _initial = target;
    // ActiveTarget() is null while the old target is being told.
    if (IWorldTarget* old = std::exchange(_active, nullptr)) {
        old->OnTargetDeactivated();
        Fire(TargetDeactivated{old});
    }
    _active = target;
    target->OnTargetActivated();
    Fire(TargetActivated{target});
}

void WorldTargetController::Forget(IWorldTarget& target) {
    // Cleared first, so ResetTarget can't bring back the target that is ending.
    if (_initial == &target) _initial = nullptr;
    if (_active != &target) return;
    _active = nullptr;
    ResetTarget();
}

}  // namespace Orvex
