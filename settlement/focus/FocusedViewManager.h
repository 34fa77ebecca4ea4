#pragma once

#include "engine/core/Node.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

class Screen;
class ScreenHistoryManager;

// Opens the panel of what the player looks at in the open settlement, one at a time. An outpost's opens by
// itself. A solo settlement has none.
class FocusedViewManager : public Service {
public:
    enum class FocusType { PurchasableTile, BuildPlot, TownHall, Building, Outpost, None };

    // What stands on that corner, or the free plot there.
    void Focus(const HexVertIndex& vertex);
    // The panel itself, for the screen that opens.
    Screen& Make(Node& node);

    void OnCreate() override;

private:
    void Open(FocusType type, InFocus what);

    Inject<ScreenHistoryManager> _history;
    Inject<SettlementModel> _model;
    FocusType _next = FocusType::PurchasableTile;
};

}  // namespace Orvex
