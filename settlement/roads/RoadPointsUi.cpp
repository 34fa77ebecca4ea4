/*
 * Fills the screen of the road standings: the prize on creation, the scores on each opening, and
 * the time left as it changes. The standings start transparent and fade in once the request has
 * ended, even if it failed, when they show zeros.
 */
#include "settlement/roads/RoadPointsUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/ui/Tweens.h"
#include "protocol/settlement/HexSettlementRpc.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/SettlementSignals.h"
#include "settlement/Week.h"

namespace Orvex {

static const ShownBy<RoadPointsUi> kRow{kRoadPoints, {.behind = Behind::Screen}};

void RoadPointsUi::OnCreate() {
    OnTap(_closeButton, &RoadPointsUi::GoBack);
    _prizeDescription->SetText(_texts->Format("The largest road network wins {0} victory points.",
                                              int64_t(_gameMaster->LargestRoadVp())));
    _standings->Host().GetOrAdd<CanvasGroup>().SetAlpha(0);
}
void RoadPointsUi::OnOpen(const std::string& settlementId) { UpdateScores(settlementId); }

// The id is taken by value because the task goes on after OnOpen has returned; `ask` may refer to
// it for as long as the task lives.
Task<> RoadPointsUi::UpdateScores(std::string settlementId) {
    const auto ask = [&] { return _buildings->GetRoadCounts(settlementId, "", false); };
    const auto reply = co_await UntilAnswered(*this, ask);
    _standings->Show(reply.Success() ? &*reply : nullptr);
    // After a tie or a failed request there is no leader, and the banner keeps the look it had.
    if (const auto leader = _standings->Leader()) {
        _banner->SetFill(UI::FactionColors::Get(*Scope().Get<Ui>().theme, leader));
        _leader->SetIcon(UI::FactionColors::Icon(leader));
        _leader->SetColor(kWhite);
    }
    Fade(*_standings->Host().Get<CanvasGroup>(), 1, 0.3f);
}

void RoadPointsUi::OnUpdate() {
    const auto translate = [this](const std::string& text) { return Ui::In(Scope()).TextFor(text); };
    const std::string left = Week::LongText(Week::TimeToEnd(Utils::Epoch::CurrentDateTime()), translate);
    if (left == _timeRemaining->Text()) return;
    _timeRemaining->SetText(left);
    // Ending the running punch first brings the label back to its normal size, so that punches
    // don't add up. SetTarget below is what lets this call find the tween.
    CompleteTweensOf(&*_timeRemaining);
    PunchScale(_timeRemaining->Host(), glm::vec3(0.06f), 0.3f, 2).SetTarget(&*_timeRemaining);
}

}  // namespace Orvex
