/*
 * Scrolls a view by the vertical distance between the world centres of the marker and the
 * selection.
 */
#include "app/widgets/ScrollRectToSelection.h"

namespace Orvex {

void ScrollRectToSelection(ScrollView& scrollRect, RectTransform& selection, RectTransform& scrollPosition,
                           float duration) {
    scrollRect.ScrollUp(scrollPosition.WorldArea().Center().y - selection.WorldArea().Center().y, duration);
}

}  // namespace Orvex
