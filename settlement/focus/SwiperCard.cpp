/*
 * Draws a card of the hand and the place it goes to, and turns a finger's path over the card into
 * two events. SetAmount settles whether the card reacts; after that a touch runs Clicked on entry
 * and Swiped if the finger leaves while still down. CreateFlyingCard switches the card off again
 * until the next SetAmount.
 */
#include "settlement/focus/SwiperCard.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "engine/core/Node.h"

namespace Orvex {

void SwiperCard::SetAmount(int amount, bool isOn, bool isDisabled) {
    _isOn = isOn;
    // A card with an amount of 0 still takes touches and only looks muted; a disabled one keeps
    // its full alpha but takes none.
    _takesTouches = isOn && !isDisabled;
    const bool isReady = _takesTouches && amount > 0;
    SetStyle(isReady ? "item tally" : "well tally muted");
    SetAlpha(isOn ? 1 : 0.45f);
    SetText(isReady ? "<b>" + NumberText(amount) : NumberText(amount));
}

Element& SwiperCard::CreateFlyingCard(Node& parent) {
    _takesTouches = false;
    auto& copy = parent.AddChild(Host().Name() + "flying").Add<Label>();
    copy.SetStyle(GetStyle());
    copy.SetSprite(_sprite);
    copy.Transform().SetSize(Transform().Size());
    copy.Transform().SetAnchoredPosition(parent.AsRect()->ToLocal(Transform().WorldArea().Center()));
    return copy;
}

void SwiperCard::PlayWiggle() {
    if (_wiggle.Running()) return;
    _wiggle = PunchRotation(Host(), {0, 0, 30}, 0.5f, 10, 1);
}

void SwiperCard::OnPointerEnter(const Touch&) {
    _isTouched = _takesTouches;
    if (_isTouched) Clicked.Run();
}
void SwiperCard::OnPointerExit(const Touch& touch) {
    // The flag dates from the entry, so a card switched off in between still reports its swipe,
    // once.
    if (std::exchange(_isTouched, false) && touch.isDown) Swiped.Run();
}

void SwiperPlace::Tell(const std::string& text, bool lacks) {
    SetStyle(lacks ? "well tally lacks" : "well tally");
    SetText(text);
}
void SwiperPlace::SetAmount(int amount, int most, bool hasEnough) {
    // A full place isn't red, whatever the player holds.
    Tell("<b><size=115%>" + NumberText(amount) + "</size></b>/" + NumberText(most),
         amount < most && !hasEnough);
}
void SwiperPlace::SetAnyAmount(int amount, int most, bool hasEnough) {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    Tell(texts.Format("Any <b><size=115%>{0}</size></b>/{1} Resources.", amount, most),
         amount < most && !hasEnough);
}

}  // namespace Orvex
