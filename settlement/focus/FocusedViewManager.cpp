#include "settlement/focus/FocusedViewManager.h"

#include "app/screens/ScreenHistoryManager.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/focus/BuildPlotFocusedView.h"
#include "settlement/focus/BuildingFocusedView.h"
#include "settlement/focus/OutpostFocusedView.h"
#include "settlement/focus/TileFocusedView.h"
#include "settlement/map/OutpostSettlementPOI.h"

namespace Orvex {

static constexpr const char* kScreen = "SettlementViewUIFocused";

static const ScreenEntry kFocused{
    kScreen, [](Node& node) -> Screen& { return node.Scope().Get<FocusedViewManager>().Make(node); },
    ScreenEntry::Covered};

void FocusedViewManager::OnCreate() {
    On<OutpostSelected>([this](const OutpostSelected& signal) { Open(FocusType::Outpost, signal.Outpost); });
}

void FocusedViewManager::Focus(const HexVertIndex& vertex) {
    const Rpc::BuildPlotProto* plot = _model->Plot(vertex);
    const bool isBuilt = plot && !plot->building_id().empty();
    Open(isBuilt ? FocusType::Building : FocusType::BuildPlot, vertex);
}

void FocusedViewManager::Open(FocusType type, std::any what) {
    if (_history->CurrentScreenId() == kScreen || _model->Type() == SettlementType::Solo) return;
    _next = type;
    Fire(OpenScreenSignal{.Screen = kScreen, .With = std::move(what)});
}

Screen& FocusedViewManager::Make(Node& node) {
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
