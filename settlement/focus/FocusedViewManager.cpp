/*
 * Decides which focus panel opens and builds it in two stages. Open notes the kind in _next and
 * fires the screen signal; when the screen is created, its entry calls Make, which reads that note
 * and adds the matching view to the node.
 */
#include "settlement/focus/FocusedViewManager.h"

#include "app/screens/ScreenHistoryManager.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/focus/BuildPlotFocusedView.h"
#include "settlement/focus/BuildingFocusedView.h"
#include "settlement/focus/OutpostFocusedView.h"
#include "settlement/focus/TileFocusedView.h"
#include "settlement/map/OutpostSettlementPOI.h"

namespace Orvex {

static const ScreenEntry kRow{
    kFocusedView,
    [](Node& node) -> Screen& { return node.Scope().Get<FocusedViewManager>().Make(node); },
    {.behind = Behind::World, .music = MusicStates::Settlement}};

void FocusedViewManager::OnCreate() {
    On<OutpostSelected>([this](const OutpostSelected& signal) { Open(FocusType::Outpost, signal.Outpost); });
}

void FocusedViewManager::Focus(const HexVertIndex& vertex) {
    const Rpc::BuildPlotProto* plot = _model->Plot(vertex);
    // A missing plot and one with an empty building id both count as free.
    const bool isBuilt = plot && !plot->building_id().empty();
    Open(isBuilt ? FocusType::Building : FocusType::BuildPlot, ToBuild{.plot = vertex});
}

void FocusedViewManager::Open(FocusType type, InFocus what) {
    // Refusing here, before _next is written, keeps a second request from changing the kind while
    // a panel is open.
    if (_history->CurrentScreenId() == kFocusedView || _model->Kind().isSmall) return;
    _next = type;
    Fire(kFocusedView.With(std::move(what)));
}

Screen& FocusedViewManager::Make(Node& node) {
    // The note is used up: without a new Open, the next panel is a tile's, as it is for kinds that
    // have no case of their own.
    switch (std::exchange(_next, FocusType::PurchasableTile)) {
        case FocusType::BuildPlot:
            return node.Add<BuildPlotFocusedView>();
        case FocusType::Building:
            return node.Add<BuildingFocusedView>();
        case FocusType::Outpost:
            return node.Add<OutpostFocusedView>();
        default:
            return node.Add<TileFocusedView>();
    }
}

}  // namespace Orvex
