#include "settlement/roads/RoadPointsUi.h"

#include "engine/text/Format.h"
#include "engine/ui/Tweens.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/Week.h"

namespace Orvex {

static const ShownBy<RoadPointsUi> kRoadPoints{"RoadPointsView", ScreenEntry::Visible};

void RoadPointsUi::OnCreate() {
    OnTap(_closeButton, &RoadPointsUi::GoBack);
    _prizeDescription->SetText(
        Format("The largest road network wins {0} victory points.", int64_t(_gameMaster->LargestRoadVp())));
    _standings->Host().GetOrAdd<CanvasGroup>().SetAlpha(0);
}
void RoadPointsUi::OnOpen(const OpenScreenSignal& signal) { UpdateScores(signal.CardId); }

Task<> RoadPointsUi::UpdateScores(std::string settlementId) {
    const auto reply = _buildings->GetRoadCounts(settlementId, "", false);
    co_await reply;
    _standings->Show(reply.Success() ? &*reply : nullptr);
    Fade(*_standings->Host().Get<CanvasGroup>(), 1, 0.3f);
}

void RoadPointsUi::OnUpdate() {
    _timeRemaining->SetText(Week::LongText(Week::TimeToEnd(Utils::Epoch::CurrentDateTime())));
}

}  // namespace Orvex
