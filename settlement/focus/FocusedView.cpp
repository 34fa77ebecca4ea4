/*
 * Runs the common life of a focus panel: it fades in, becomes usable after a delay, collects the
 * cards of a full contribution, and fades out or closes. Derived views step in through the virtual
 * hooks. When the swiper reports Completed, the cards fly together and
 * OnCollectFlyingCardsComplete follows once they are gone. SetUsable is the one gate for cards and
 * buttons, and the flag _isConcluded makes sure that a finished view goes back just once, whether
 * by timer, touch or back key.
 */
#include "settlement/focus/FocusedView.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/BuildingEffectListSpawner.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "runtime/media/SoundManager.h"
#include "settlement/SettlementActions.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void FocusedView::OnCreate() {
    _fadeSeconds = 0.3f;
    // These labels are optional, so a panel may lack some of them.
    for (Label* hidden : {_recommended.Get(), _warning.Get(), _maxTitle.Get()})
        if (hidden) hidden->Hide();
    if (_cardSwiper) _cardSwiper->Completed.Add(*this, &FocusedView::OnCardSwiperCompleted);
    OnTap(_closeButton, [this] { OnExitClicked(); });
    if (_infoButton) OnTap(_infoButton, [this] { OnInfoClicked(); });
    if (_quickSelectButton) OnTap(_quickSelectButton, [this] { OnQuickSelectClicked(); });
    _cover->Clicked.Add(*this, [this] {
        // Before CloseAfter has set the flag, a touch on the cover does nothing.
        if (std::exchange(_isConcluded, false)) GoBack();
    });
    // Stays locked until the delayed call in PlayShow opens it.
    SetUsable(false);
    _sound->PlaySfx("st_tile_zoom_in");
}

void FocusedView::OnBackKey() {
    if (std::exchange(_isConcluded, false))
        GoBack();
    else if (_closeButton->CanBeUsed())
        OnExitClicked();
}

// An override has to call this too, or the scene keeps its selection.
void FocusedView::OnDestroy() {
    _scene->Unselect();
    _sound->PlaySfx("st_tile_zoom_out");
}

void FocusedView::FocusOn(Node& thing, const glm::vec3& place) {
    _place = place;
    _scene->Light().SetFocus(thing);
    SetCelebrateZoom(false);
}

std::string FocusedView::Text(std::string_view key) const { return _texts->Text(key); }
std::string FocusedView::NameOf(const Building::BuildingProto& building) const {
    return _texts->GetTextByKey(building.title_loc_key(), building.title());
}

// --- Coming and going

void FocusedView::SetUsable(bool usable) {
    // Drops an unlocking that is still pending. Otherwise a PlayHide soon after opening would lock
    // the panel, and the timer from PlayShow would unlock it again while it fades.
    _usable.Kill();
    if (_cardSwiper) _cardSwiper->SetEnabled(usable);
    _panelGroup->SetInteractable(usable);
}

void FocusedView::PlayShow() {
    _panelGroup->Show();
    _fade.Kill();
    _fade = Fade(*_panelGroup, 1, 0.25f);
    _usable = DelayedCall(*this, _enterSeconds, [this] { SetUsable(true); });
}

void FocusedView::PlayHide() {
    SetUsable(false);
    ShowToastRecommended(false);
    _fade.Kill();
    _fade = Fade(*_panelGroup, 0, 0.2f).OnComplete([this] { _panelGroup->Hide(); });
}
Task<> FocusedView::CloseAfter(float seconds) {
    _isConcluded = true;
    co_await Seconds(seconds);
    // If a touch or the back key came first, the flag is already cleared and the timer does
    // nothing.
    if (std::exchange(_isConcluded, false)) GoBack();
}

Task<> FocusedView::PlayCelebration() {
    SetUsable(false);
    SetCelebrateZoom(true);
    co_await Seconds(0.5f);
    SetCelebrateZoom(false);
    // The swiper is emptied while it is still locked. With the default of 0.8 seconds the player
    // can go on 1.3 seconds after the start.
    Reset();
    co_await Seconds(_enterSeconds);
    SetUsable(true);
}

void FocusedView::SetCelebrateZoom(bool on) {
    _director->Play(on ? SettlementShot::ContributionCompleteStart : _focusShot, _place);
}

// --- Cards

void FocusedView::OnCardSwiperCompleted() {
    // Counts before the animation, so the number already includes this contribution when the cards
    // have been collected.
    ++_contributionsSubmitted;
    PlayCollectCards();
}

// The last one leaves first. They meet above the panel.
Task<> FocusedView::PlayCollectCards() {
    constexpr float kFirst = 0.1f, kApart = 0.04f, kSeconds = 0.35f;
    _sound->PlaySfx("bc_cards_collect_and_success");
    SetUsable(false);
    const Node& flying = _cardSwiper->FlyingCards();
    const auto area = _panel->Transform().WorldArea();
    // The middle of the panel's upper edge, turned into the coordinates of the cards' parent, in
    // which they move.
    const glm::vec2 meeting = flying.AsRect()->ToLocal({area.Center().x, area.Max().y});
    float delay = kFirst;
    for (size_t i = flying.Children().size(); i-- > 0; delay += kApart) {
        Node& card = *flying.Children()[i];
        auto& face = *card.Get<Element>();
        // The flight that brought a card may still be running on its face or its node, and would
        // pull against the new tweens.
        KillTweensOf(&face);
        KillTweensOf(&card);
        MoveAnchored(face, meeting, kSeconds).SetEase(Ease::InQuad).SetDelay(delay).OnComplete([&card] {
            card.Destroy();
        });
        RotateLocal(card, glm::quat(1, 0, 0, 0), kSeconds / 2).SetEase(Ease::InQuad).SetDelay(delay);
        Scale(card, glm::vec3(1.1f), kSeconds / 2).SetEase(Ease::InQuad).SetDelay(delay);
    }
    // With three cards the delays are 0.1, 0.14 and 0.18, and the loop leaves 0.22. The wait is
    // then 0.57 seconds, while the last card arrives and is destroyed at 0.53.
    co_await Seconds(delay + kSeconds);
    OnCollectFlyingCardsComplete();
}

// --- What it says

void FocusedView::SetTitle(const std::string& lead, const std::string& name) {
    _title->SetText("<size=65%>" + lead + "</size>\n" + name);
}

void FocusedView::ShowMaxTitle(const std::string& maxTitle) {
    // Both the swiper and this label are optional slots, so only a panel that has them may call
    // this.
    _cardSwiper->Host().SetActive(false);
    _maxTitle->SetText(maxTitle);
    _maxTitle->Show();
}

void FocusedView::ShowToastRecommended(bool on) {
    if (!_recommended) return;
    _recommended->Show();
    KillTweensOf(_recommended.Get());
    Fade(*_recommended, on, 0.5f);
}

void FocusedView::ShowToastWarning(std::string text) {
    ShowToastRecommended(false);
    _warning->SetText(std::move(text));
    _warning->SetAlpha(0);
    _warning->Show();
    // An earlier warning would otherwise hide the label in the middle of the new one, which lasts
    // 5 seconds: 0.5 in, 4 still, 0.5 out.
    _warningToast.Kill();
    _warningToast = Sequence(*this)
                        .Append(Fade(*_warning, 1, 0.5f))
                        .Interval(4)
                        .Append(Fade(*_warning, 0, 0.5f))
                        .Call([this] { _warning->Hide(); })
                        .Run();
}

void FocusedView::Conclude(const Building::BuildingProto& building, float seconds) {
    const auto look = _looks->find(building.id());
    // A building without an entry among the looks gets the plain house.
    _toasterFocus->SetIcon(look == _looks->end() ? "house" : look->second.RenderedSprite);
    auto& effects = _toasterFocus->Go<BuildingEffectListSpawner>();
    effects.hasHeaders = false;
    effects.UpdateList(building);
    _toasterFocus->ShowToast(_texts->Format("{0} is finished!", NameOf(building)), "", seconds);
    CloseAfter(seconds);
}

}  // namespace Orvex
