#include "minigames/widgets/SeasonBonus.h"

#include "app/localization/LocalizationManager.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

void SeasonBonus::OnUpdate() {
    const int bonus = int(_season->CurrentMinigameBonusMultiplier());
    if (std::exchange(_shownBonus, bonus) != bonus) {
        _panel->Show(bonus > 1);
        _bonus->SetText(_texts->Format("Games bring {0}x", bonus));
    }
    if (bonus < 2) return;
    const int64_t seconds =
        std::chrono::floor<std::chrono::seconds>(_season->CurrentSeasonTimeLeft()).count();
    const int64_t shown = seconds >= 60 ? seconds / 60 * 60 : seconds;
    if (std::exchange(_shownTime, shown) == shown) return;
    if (seconds >= 3600)
        _time->SetText(_texts->Format("{0} hours left in the season", seconds / 3600));
    else if (seconds >= 60)
        _time->SetText(_texts->Format("{0} minutes left in the season", seconds / 60));
    else if (seconds > 0)
        _time->SetText(_texts->Format("{0} seconds left in the season", seconds));
    else
        _time->SetTextKey("The season is over");
}

}  // namespace Orvex
