/*
 * Swaps the old arrows for one per given plot, so an empty span simply clears them.
 */
#include "settlement/build/SelectFoundationsView.h"

#include "settlement/build/QuickActionArrow.h"

namespace Orvex {

void SelectFoundationsView::PointAt(std::span<Node* const> plots) {
    for (Node* arrow : std::vector(_arrows->Children())) arrow->Destroy();
    for (Node* plot : plots) _arrows->Create<QuickActionArrow>().target = *plot;
}

}  // namespace Orvex
