/*
 * Each call of Play launches its coins 0.14 s apart and then awaits them in that order. Calls may
 * overlap: they share `_flying`, and the one that brings it to 0 hides the rankings and ends the
 * skipping.
 */
#include "world/effects/MinorVpCollectionVFX.h"

#include "engine/ui/Tweens.h"
#include "runtime/math/Random.h"
#include "runtime/media/CommonSkipButton.h"
#include "world/effects/ScreenFlight.h"

namespace Orvex {

Task<> MinorVpCollectionVFX::Play(int vpCount) {
    constexpr float kApart = 0.14f, kShowRankingsAtAge = 0.5f;
    if (vpCount < 1) co_return;
    _skip = Scope().Get<CommonSkipButton>();
    _skip->AllowSkipping();
    // The whole batch counts before the first wait, else an earlier one that ends meanwhile would
    // hide the rankings too soon.
    _flying += vpCount;
    std::vector<Task<>> coins;
    for (int i = 0; i < vpCount; ++i) {
        if (i > 0) co_await Seconds(kApart);
        ScreenFlight coin{.icon = "coin", .size = 110, .to = Target};
        coin.middle += glm::vec2(OrvRandom::Range(-0.12f, 0.12f), OrvRandom::Range(-0.05f, 0.05f));
        // The stage may still fly the coin when this component is gone, so the reference is asked
        // before any member is touched.
        coin.step = [this, self = Ref<Component>(this)](float age) {
            if (self && age > kShowRankingsAtAge) ShowRankings(true);
        };
        coins.push_back(Fly(*_effects, std::move(coin)));
    }
    for (Task<>& coin : coins) {
        co_await coin;
        _effects->PlaySfx("st_victory_points_award_anim_score");
        --_flying;
    }
    if (_flying > 0) co_return;
    ShowRankings(false);
    EndSkipping();
}

void MinorVpCollectionVFX::EndSkipping() {
    if (_skip) _skip->StopSkipping();
    _skip = {};
}

void MinorVpCollectionVFX::ShowRankings(bool shown) {
    // Coins ask for this in each frame past half their way; only a change gets through.
    if (std::exchange(_isRankingsShowing, shown) == shown || !Rankings) return;
    KillTweensOf(Rankings.Get());
    Fade(*Rankings, shown ? 1.f : 0.f, 0.25f).SetDelay(shown ? 0 : 1);
}

}  // namespace Orvex
