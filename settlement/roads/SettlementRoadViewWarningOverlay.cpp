/*
 * Shows how long the road and the week still last and hands the player's choice to a callback
 * given to Init. It starts inactive, and each Init arms it for one answer.
 */
#include "settlement/roads/SettlementRoadViewWarningOverlay.h"

#include "engine/text/Format.h"
#include "settlement/Week.h"

namespace Orvex {

static constexpr float kFade = 0.5f;

static std::string TwoDigits(Engine::Ticks span) {
    const Week::Parts left(span);
    // One day, 2 hours and 5 minutes read "01d 02h 05m".
    return Format("{0:00}d {1:00}h {2:00}m", left.days, left.hours, left.minutes);
}

void SettlementRoadViewWarningOverlay::OnCreate() {
    _cancelButton->Clicked.Add(*this, [this] { FinishPressed(false); });
    _rebuildButton->Clicked.Add(*this, [this] { FinishPressed(true); });
    Host().SetActive(false);
}

void SettlementRoadViewWarningOverlay::Init(const Settings& settings, std::function<void(bool)> answer) {
    _answer = std::move(answer);
    _expiry->SetText(TwoDigits(settings.untilDecay));
    _end->SetText(TwoDigits(settings.untilWeeksEnd));
    _standings->Show(settings.counts);
    Host().SetActive(true);
    _group->SetAlpha(0);
    Fade(*_group, 1, kFade);
}

void SettlementRoadViewWarningOverlay::FinishPressed(bool rebuild) {
    // Emptied at the first press, so a second one during the fade gives no further answer.
    const auto answer = std::exchange(_answer, nullptr);
    if (!answer) return;  // it is leaving already
    Fade(*_group, 0, kFade).OnComplete([this] { Host().SetActive(false); });
    answer(rebuild);
}

}  // namespace Orvex
