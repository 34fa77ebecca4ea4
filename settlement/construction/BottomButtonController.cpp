/*
 * Turns the state of a card into a confirm button, a line of text for states with nothing to press
 * and, for upgrades outside a hometown, two buttons that change the number of copies. UpdateView
 * calls ShowState, which resets everything from the caption table before AskForGold or Choose
 * adjusts it. The chosen number stays in _contributions, where callers read it. A price remembered
 * in _gold lets a currency signal check again whether the player can pay.
 */
#include "settlement/construction/BottomButtonController.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/construction/CardProspects.h"

namespace Orvex {

using enum ConfirmButtonState;

namespace {

// What the button says, or why there is nothing to press.
struct Caption {
    ConfirmButtonState state;
    const char* text;
    const char* style = "primary";  // plain where something else has to be done first
    const char* instead = "";
};
// Buttons that say "Craft" and "Build"; other languages may have another word for them elsewhere.
constexpr const char *kCraft = "56A0E704E834BE5EBAD1CF991748133B",
                     *kBuild = "EE27320470DC5E65F214933FBFB8CAA4",
                     *kBuildForGold = "2C0898822AB3BAF7F93BEA86648ADB26";
constexpr Caption kCaptions[] = {
    {None, ""},
    {Craft, kCraft},
    {Build, kBuild},
    {Upgrade, kBuild},
    {TownCenter, "To the town center", ""},
    {Unlock, "Unlock"},
    {Salvage, "Salvage"},
    {CardDetails, "Details", ""},
    {BuildNoPlotsAvailable, "Grow the town", ""},
    {CardMissing, "", "", "You have no copy of this card"},
    {FabledBuilding, "", "", "Found only in Fabled Harvests"},
};
// These two depend on the card or the town as well as on the state, so ShowState picks them before
// it falls back on the table.
constexpr const char *kMissingAtHome = "You need more copies of this card",
                     *kTownCenterLater = "You can research this later.";

}  // namespace

void BottomButtonController::OnCreate() {
    On<PlatformApiCurrencySignal>([this] {
        // Zero in _gold means that the button shows no price, and a change of currency then leaves
        // it alone.
        if (_gold && !_inSwipeTutorial) AskForGold(_gold);
    });
}

void BottomButtonController::InvokeSwipeTutorial() {
    _inSwipeTutorial = true;
    for (Button* button : {subtractButton.Get(), confirmButton.Get(), addButton.Get()})
        button->SetInteractable(false);
}

// Of what is for later, a lesson about swiping shows no button.
void BottomButtonController::UpdateView(const Card::CardProto& card, ConfirmButtonState state) {
    ShowState(card, state);
    const bool isForLater =
        state == Upgrade || state == TownCenter || (state == Unlock && CardProspects::IsTownHall(card));
    if (_inSwipeTutorial && isForLater) confirmButton->Hide();
}

void BottomButtonController::ShowState(const Card::CardProto& card, ConfirmButtonState state) {
    const auto* found = std::ranges::find(kCaptions, state, &Caption::state);
    // A state without a row, such as NotEncountered, gets an empty caption, which hides the
    // button.
    const Caption caption = found == std::end(kCaptions) ? Caption{state, ""} : *found;
    const bool isHometown = _prospects->IsHometown();
    _gold = 0;
    const bool canCraft = _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::BACKPACK_CRAFT_TAB);
    // An empty text hides the button. Crafting also needs its feature to be available.
    confirmButton->Show(*caption.text && (state != Craft || canCraft));
    confirmButton->SetStyle(caption.style);
    confirmButton->SetText(_texts->Text(caption.text));
    confirmButton->SetInteractable(true);
    const char* instead = isHometown && state == CardMissing                           ? kMissingAtHome
                          : state == NotEncountered && CardProspects::IsTownHall(card) ? kTownCenterLater
                                                                                       : caption.instead;
    _disabledText->Show(*instead);
    _disabledText->SetText(_texts->Text(instead));

    const bool isUsed = state == Build || state == Upgrade;
    // Has to follow the general setup above, because it replaces the style, text and interactable
    // flag set there.
    if (isHometown && isUsed) AskForGold(_prospects->GoldCost(card));
    const bool canChoose = state == Upgrade && !isHometown;
    subtractButton->Show(canChoose);
    addButton->Show(canChoose);
    // States without a choice give one copy, so a number left from the card before must not
    // survive.
    _contributions = _most = 1;
    if (!canChoose) return;
    _most = _prospects->GetContributionsToUpgrade(card);
    Choose(_most);
}

void BottomButtonController::AskForGold(int gold) {
    _gold = gold;
    confirmButton->SetStyle("pay");
    confirmButton->SetText(NumberText(gold) + " " + _texts->Text(kBuildForGold));
    confirmButton->SetInteractable(_inventory->Balances().gold() >= gold);
}

void BottomButtonController::Choose(int contributions) {
    // With _most at 3 the number stays within 1 to 3. With _most at 0 it becomes 1, and the
    // confirm button reads "Play 1" but can't be pressed.
    _contributions = std::clamp(contributions, 1, std::max(_most, 1));
    subtractButton->SetInteractable(_contributions > 1);
    addButton->SetInteractable(_contributions < _most);
    confirmButton->SetInteractable(_most > 0);
    confirmButton->SetText(_texts->Format("Play {0}", _contributions));
}

}  // namespace Orvex
