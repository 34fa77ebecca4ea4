/*
 * Dresses the banner for a faction, unrolls it by its vertical scale and folds it up again. Both
 * ways look at `_isRevealed` after their wait: a wipe before the burst drops the burst, and a
 * reveal during a wipe skips the final Hide.
 */
#include "world/effects/LevelUpBannerController.h"

#include "app/widgets/ButtonBurstVFX.h"
#include "app/widgets/FactionVisuals.h"

namespace Orvex {

void LevelUpBannerController::Reveal(int level, Faction::FactionColor team) {
    constexpr float kBurstDelay = 0.8333333f;
    _isRevealed = true;
    _banner->Show();
    _level->SetText(std::to_string(level));
    _animal->SetIcon(UI::FactionColors::Icon(team));
    _animal->Show(team);
    const Theme& theme = *Ui::In(Scope()).theme;
    const Color color = UI::FactionColors::Get(theme, team);
    // A colour with no alpha counts as none; the theme's sea takes its place if there is one.
    _banner->SetFill(color.a > 0 ? color : theme.FindColor("sea").value_or(color));
    for (Graphic* part : _banner->Host().GetAllInChildren<Graphic>())
        if (part != _banner.Get()) part->SetColor(UI::FactionColors::On(theme, team));
    // An earlier wipe leaves the banner faded and flat, so both are set anew before it unrolls.
    _banner->SetAlpha(1);
    _banner->Host().SetLocalScale({1, 0, 1});
    Scale(_banner->Host(), glm::vec3(1), 0.7f).SetEase(Ease::OutBounce);
    DelayedCall(*this, kBurstDelay, [this] {
        if (_isRevealed) _banner->Host().Create<ButtonBurstVFX>();
    });
}

Task<> LevelUpBannerController::Wipe() {
    _isRevealed = false;
    Fade(*_banner, 0, 0.33333334f);
    co_await Scale(_banner->Host(), {1, 0, 1}, 0.33333334f).SetEase(Ease::InBack);
    if (!_isRevealed) _banner->Hide();
}

}  // namespace Orvex
