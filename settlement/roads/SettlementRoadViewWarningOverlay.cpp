#include "settlement/roads/SettlementRoadViewWarningOverlay.h"

#include "engine/text/Format.h"
#include "settlement/Week.h"

namespace Orvex {

static std::string TwoDigits(Engine::Ticks span) {
    const Week::Parts left(span);
    return Format("{0:00}d {1:00}h {2:00}m", left.days, left.hours, left.minutes);
}

void SettlementRoadViewWarningOverlay::OnCreate() {
    _cancelButton->Clicked.Add(*this, [this] { FinishPressed(false); });
    _rebuildButton->Clicked.Add(*this, [this] { FinishPressed(true); });
    Host().SetActive(false);
}

void SettlementRoadViewWarningOverlay::Init(Engine::Ticks untilDecay, Engine::Ticks untilWeeksEnd,
                                            std::function<void(bool)> answer) {
    _answer = std::move(answer);
    _expiry->SetText(TwoDigits(untilDecay));
    _end->SetText(TwoDigits(untilWeeksEnd));
    Host().SetActive(true);
}

void SettlementRoadViewWarningOverlay::FinishPressed(bool rebuild) {
    Host().SetActive(false);
    if (const auto answer = std::exchange(_answer, nullptr)) answer(rebuild);
}

}  // namespace Orvex
