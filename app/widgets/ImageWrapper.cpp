/*
 * Puts a panned element back to 0 on an axis once it has moved a full period, first completing its
 * tweens, then running that axis's handlers.
 */
#include "app/widgets/ImageWrapper.h"

#include "engine/motion/Tween.h"

namespace Orvex {

void ImageWrapper::OnUpdate() {
    RectTransform& rect = Transform();
    const auto wrap = [&](int axis, float period, HandlerList<>& wrapped) {
        if (period <= 0 || std::abs(rect.AnchoredPosition()[axis]) < period) return;
        CompleteTweensOf(&rect);
        glm::vec2 at = rect.AnchoredPosition();
        at[axis] = 0;
        rect.SetAnchoredPosition(at);
        wrapped.Run();
    };
    wrap(1, MaxPosY, WrappedY);
    wrap(0, MaxPosX, WrappedX);
}

}  // namespace Orvex
