/*
 * Slides a banner for a place in and out, with an expanded view that fades over it. Initialize
 * fills the short and the whole view alike; Show and Leave share _slide, so that one stops the
 * other's movement.
 */
#include "world/objects/panels/PoiBannerUi.h"

#include "runtime/media/AndroidBackButton.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

void PoiBannerUi::OnCreate() {
    // The resting position has to be read before the group is moved out of sight, as Show returns
    // to it.
    _home = _group->Transform().AnchoredPosition();
    _group->Transform().SetAnchoredPosition(kHidden);
    _group->SetShown(false);
    _expanded->SetShown(false);
    _mini->SetShort();
    _nextButton->Clicked.Add(*this, &PoiBannerUi::ShowExpandedView);
    _closeButton->Clicked.Add(*this, &PoiBannerUi::CloseExpandedView);
    _closeButton->Host().Add<AndroidBackButton>();
}

void PoiBannerUi::Initialize(const Rpc::StaticMapEntity& place) {
    _mini->UpdatePoiInfo(place);
    _whole->UpdatePoiInfo(place);
}

void PoiBannerUi::Show() {
    // Stops a Leave still under way, which could otherwise destroy the host at its end.
    _slide.Kill();
    _group->SetShown(true);
    _slide = MoveAnchored(*_group, _home, 0.5f).SetEase(Ease::OutBack);
    _sound->PlaySfx("wm_poi_whoosh_in");
}

void PoiBannerUi::Leave(bool instant, bool thenDestroy) {
    Fire(POIExpandedCloseSignal{});
    _slide.Kill();
    const float seconds = instant ? 0 : 0.5f;
    // A banner that has already faded out leaves without a sound.
    if (_group->Alpha() > 0) _sound->PlaySfx("wm_poi_whoosh_out");
    // Touches are cut off at once, not when the fade ends.
    _group->SetBlocksTouches(false);
    _expanded->SetBlocksTouches(false);
    // The fades and the slide run together and the call follows them, so the host isn't destroyed
    // before they end. An instant leave takes the same path with 0 seconds.
    _slide = Sequence(*this)
                 .Append(Fade(*_group, 0, seconds))
                 .Join(Fade(*_expanded, 0, seconds))
                 .Join(MoveAnchored(*_group, kHidden, seconds).SetEase(Ease::InBack))
                 .Call([this, thenDestroy] {
                     if (thenDestroy) Host().Destroy();
                 })
                 .Run();
}

void PoiBannerUi::ShowExpandedView() {
    _expanded->SetShown(true);
    _expanded->SetAlpha(0);
    Fade(*_expanded, 1, 0.5f);
    Fire(POIExpandedOpenSignal{});
}
void PoiBannerUi::CloseExpandedView() {
    _expanded->SetBlocksTouches(false);
    // Here the signal comes after the fade, whereas Leave sends it at the start.
    Fade(*_expanded, 0, 0.5f).OnComplete([this] { Fire(POIExpandedCloseSignal{}); });
}

}  // namespace Orvex
