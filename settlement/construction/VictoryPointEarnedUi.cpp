/*
 * Plays a banner once: it sets texts and colours, unfolds the banner from zero height, waits for a
 * tap or 1.2 seconds, folds it again and destroys its own host. The component can't be used after
 * Play() ends.
 */
#include "settlement/construction/VictoryPointEarnedUi.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/FactionVisuals.h"
#include "engine/core/FrameLoop.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

Task<> VictoryPointEarnedUi::Play(Faction::FactionColor faction, int64_t amount) {
    constexpr float kIn = 0.35f, kOut = 0.25f, kToBeRead = 1.2f;
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    const Theme& theme = *Ui::In(Scope()).theme;
    // A faction without an icon becomes yellow before anything is set, so colour, logo and team
    // name agree.
    if (UI::FactionColors::Icon(faction).empty()) faction = Faction::YELLOW;
    _banner->SetFill(UI::FactionColors::Get(theme, faction));
    _logo->SetIcon(UI::FactionColors::Icon(faction));
    _title->SetText(texts.Format(amount == 1 ? "{0} victory point" : "{0} victory points", amount));
    _faction->SetText(texts.GetTeamNameByColor(faction));
    for (Graphic* part : std::initializer_list<Graphic*>{_logo.Get(), _title.Get(), _faction.Get()})
        part->SetColor(UI::FactionColors::On(theme, faction));
    _banner->Host().SetLocalScale({1, 0, 1});
    co_await Scale(_banner->Host(), glm::vec3(1), kIn).SetEase(Ease::OutBack);
    Owner listening;
    bool isTapped = false;
    _banner->Clicked.Add(listening, [&isTapped] { isTapped = true; });
    const double end = Loop().clock.gameTime + kToBeRead;
    co_await Until([&] { return isTapped || Loop().clock.gameTime > end; });
    // The handler writes to a local of this coroutine, so it is taken off as soon as the wait is
    // over.
    listening.EndOwned();
    co_await Scale(_banner->Host(), {1, 0, 1}, kOut).SetEase(Ease::InBack);
    Host().Destroy();
}

}  // namespace Orvex
