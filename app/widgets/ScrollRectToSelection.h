#pragma once

#include "engine/ui/ScrollView.h"

namespace Orvex {

// Scrolls until the selection stands where the marker does.
void ScrollRectToSelection(ScrollView& scrollRect, RectTransform& selection, RectTransform& scrollPosition,
                           float duration);

}  // namespace Orvex
