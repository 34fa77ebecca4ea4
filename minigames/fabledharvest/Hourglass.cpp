/*
 * Paints an hourglass by drawing one sand icon twice, each time clipped to a band whose upper edge
 * follows _left, so the upper heap sinks as the lower one grows.
 */
#include "minigames/fabledharvest/Hourglass.h"

#include "engine/paint/Painter.h"

namespace Orvex {

void Hourglass::Draw(Painter& painter) {
    constexpr float kTop = 4.4f, kMiddle = 12, kBottom = 19.6f, kGrid = 24;  // of the icons
    const Rect area = Transform().PaintArea();
    const float unit = area.width / kGrid;
    const auto heap = [&](float from, float to) {
        auto scope = painter.Save();
        painter.Clip({area.x, area.y + from * unit, area.width, (to - from) * unit});
        painter.Icon("sand", area, _style.accent);
    };
    painter.Icon("sandGlass", area, _style.text.color);
    // At _left 0.25 the upper sand fills 10.1 to 12 and the lower 13.9 to 19.6.
    heap(kMiddle - (kMiddle - kTop) * _left, kMiddle);
    heap(kBottom - (kBottom - kMiddle) * (1 - _left), kBottom);
    if (_left > 0 && _left < 1)
        painter.Line({area.Center().x, area.Center().y}, {area.Center().x, area.y + kBottom * unit}, unit,
                     _style.accent);
}

}  // namespace Orvex
