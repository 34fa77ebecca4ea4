/*
 * Shows a bubble of news for about three seconds, then destroys its own node. Show sets the text
 * before the animation starts, because the animation measures it to find the width. A tap opens
 * the app at the stored route and fades the bubble, while the animation runs on and still ends it.
 */
#include "world/hud/HearthlightNotificationPopout.h"

#include "world/hud/HearthlightController.h"

namespace Orvex {

static constexpr float kClosed = 110, kWidest = 1000, kAroundText = 180;

void HearthlightNotificationPopout::OnCreate() {
    _group->SetAlpha(0);
    _hearthlightButton->Transform().SetSize({kClosed, kClosed});
    _hearthlightButton->Transform().SetClips(true);
    _hearthlightButton->Clicked.Add(*this, [this] {
        _group->SetBlocksTouches(false);
        Fade(*_group, 0, 0.25f);
        _hearthlight->Open(_initialRoute);
    });
}

void HearthlightNotificationPopout::Show(const HearthlightNews& news) {
    _initialRoute = news.InitialRoute;
    _notificationText->SetText(news.Message);
    PlayNotificationAnimation();
}

Task<> HearthlightNotificationPopout::PlayNotificationAnimation() {
    const auto widen = [this](float width) {
        return AnimateTo(_hearthlightButton->Transform(), width, 0.5f, &RectTransform::Width,
                         &RectTransform::SetWidth);
    };
    const float text = _notificationText->Transform().PreferredSize().x;
    Fade(*_group, 1, 0.25f);
    co_await Seconds(0.25);
    // A text 300 wide opens the button to 480, one of 900 to 1000 rather than 1080. The widening
    // isn't awaited: its half second is part of the two that follow.
    widen(std::clamp(text + kAroundText, kClosed, kWidest));
    co_await Seconds(2);
    widen(kClosed);
    co_await Seconds(0.5);
    Fade(*_group, 0, 0.25f);
    co_await Seconds(0.25);
    Host().Destroy();
}

}  // namespace Orvex
