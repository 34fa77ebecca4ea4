/*
 * Compares the season's bonus and remaining time with what was last shown on each update, and
 * writes texts only when they differ. The time is left alone while there is no bonus above 1.
 */
#include "minigames/widgets/SeasonBonus.h"

#include "app/localization/LocalizationManager.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

void SeasonBonus::OnUpdate() {
    const int bonus = int(_season->CurrentMinigameBonusMultiplier());
    if (std::exchange(_shownBonus, bonus) != bonus) {
        _panel->Show(bonus > 1);
        _bonus->SetText(_texts->Format("{0}{1}x{2}", _texts->Text("Mini Games"), " ", bonus));
    }
    if (bonus < 2) return;
    const int64_t seconds =
        std::chrono::floor<std::chrono::seconds>(_season->CurrentSeasonTimeLeft()).count();
    // Cut to the whole minute, 3725 becomes 3720, so the label is rewritten once a minute until
    // the last one, then each second.
    const int64_t shown = seconds >= 60 ? seconds / 60 * 60 : seconds;
    if (std::exchange(_shownTime, shown) == shown) return;
    static constexpr std::pair<int64_t, const char*> kUnits[] = {
        {3600, "Season ends in {0} h"}, {60, "Season ends in {0} min"}, {1, "Season ends in {0} s"}};
    // Largest unit first: 7300 seconds give 2 h, 90 give 1 min. At 0 no unit fits and the season
    // is over.
    const auto* unit =
        std::ranges::find_if(kUnits, [&](const auto& known) { return seconds >= known.first; });
    if (unit == std::end(kUnits))
        _time->SetTextKey("The season is over");
    else
        _time->SetText(_texts->Format(unit->second, seconds / unit->first));
}

}  // namespace Orvex
