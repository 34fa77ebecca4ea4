#include "settlement/harvest/SettlementDiceTossButton.h"

#include "engine/core/Node.h"

namespace Orvex {

void SettlementDiceTossButton::SetReady(bool isReady) {
    SetInteractable(isReady);
    if (isReady == IsReady()) return;
    if (isReady)
        _shaking = DelayedCall(*this, 2, [this] { ShakeDice(); }).SetLoops(-1);
    else
        _shaking.Kill();
}

void SettlementDiceTossButton::ShakeDice() {
    if (!IsLive()) return;
    PunchRotation(Host(), {0, 0, 6}, 0.25f);
    PunchScale(Host(), glm::vec3(0.08f), 0.25f);
}

}  // namespace Orvex
