/*
 * Sets up the buttons below a building card: one that confirms and two that change how many cards
 * are played. UpdateView comes first with the card and its state; it decides what is shown and
 * resets the number, and Choose then keeps the number and the three buttons in step.
 */
#include "settlement/build/BottomButtonController.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/build/CardProspects.h"

namespace Orvex {

using enum ConfirmButtonState;

// What the button says where there is something to do.
static constexpr std::pair<ConfirmButtonState, const char*> kVerbs[] = {
    {Craft, "Craft"},     {Build, "Build"},
    {Upgrade, "Improve"}, {TownCenter, "To the town centre"},
    {Unlock, "Research"}, {BuildNoPlotsAvailable, "Grow the town"},
};

void BottomButtonController::UpdateView(const Card::CardProto& card, ConfirmButtonState state) {
    const auto verb = std::ranges::find(kVerbs, state, &std::pair<ConfirmButtonState, const char*>::first);
    // States without a verb, such as MaxLevel or CardMissing, leave nothing to confirm, so the
    // button disappears.
    confirmButton->Show(verb != std::end(kVerbs));
    if (verb != std::end(kVerbs)) confirmButton->SetText(_texts->Text(verb->second));
    const bool isForGold = _prospects->IsHometown() && (state == Build || state == Upgrade);
    const int gold = _prospects->GoldCost(card);
    confirmButton->SetInteractable(!isForGold || _inventory->Balances().gold() >= gold);

    const bool canChoose = state == Upgrade && !isForGold;
    subtractButton->Show(canChoose);
    addButton->Show(canChoose);
    // Set before the return, so that a number chosen for an earlier card doesn't linger where
    // there is no choice.
    _contributions = _most = 1;
    if (!canChoose) return;
    _most = _prospects->GetContributionsToUpgrade(card);
    // Starts with the most that can be played, and replaces the verb and the enabled state set
    // above.
    Choose(_most);
}

void BottomButtonController::Choose(int contributions) {
    // The upper bound is at least 1, because std::clamp needs bounds in order. With _most at 0 the
    // text reads 1 but the button is disabled; with 3, a wish for 5 becomes 3.
    _contributions = std::clamp(contributions, 1, std::max(_most, 1));
    subtractButton->SetInteractable(_contributions > 1);
    addButton->SetInteractable(_contributions < _most);
    confirmButton->SetInteractable(_most > 0);
    confirmButton->SetText(_texts->Format("Play {0}", _contributions));
}

}  // namespace Orvex
