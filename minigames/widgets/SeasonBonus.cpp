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
    const auto showLeft = [&](int64_t count, const std::string& unit) {
        const std::string left = _texts->Format("{0} " + unit + (count == 1 ? "" : "s"), count);
        _time->SetText(_texts->Format("{0} left in the season", left));
    };
    if (seconds >= 3600)
        showLeft(seconds / 3600, "hour");
    else if (seconds >= 60)
        showLeft(seconds / 60, "minute");
    else if (seconds > 0)
        showLeft(seconds, "second");
    else
        _time->SetTextKey("The season is over");
}

}  // namespace Orvex
