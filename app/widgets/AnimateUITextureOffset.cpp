/*
 * Scrolls a picture endlessly by drawing four shifted copies, clipped to the element. OnUpdate
 * moves the offset and Draw turns it into positions.
 */
#include "app/widgets/AnimateUITextureOffset.h"

namespace Orvex {

void AnimateUITextureOffset::OnUpdate() {
    // glm::fract wraps negative values upwards too, so -0.35 becomes 0.65 and the offset stays
    // within one picture.
    _offset = glm::fract(_offset + TexOffsetSpeed * Loop().clock.delta);
}

void AnimateUITextureOffset::Draw(Painter& painter) {
    const Rect area = Transform().PaintArea();
    auto scope = painter.Save();
    painter.Clip(area);
    for (float x : {1, 0})
        for (float y : {-1, 0}) {
            auto tile = painter.Save();
            // At an offset of (0, 0.65) the rows start at -0.35 and 0.65 of the height. Steps two
            // units shorter than the picture make the copies overlap.
            painter.Translate((glm::vec2(x, y) + _offset * glm::vec2(-1, 1)) *
                              (area.Size() - 2.f));  // no seam
            Picture::Draw(painter);
        }
}

}  // namespace Orvex
