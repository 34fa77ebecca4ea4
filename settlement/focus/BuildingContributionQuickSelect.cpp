/*
 * Lets the player pick one of the suggested cards for a plot. OnCreate makes the slots and fills
 * them, then OnOpen moves the recommended card to the front. Selecting a card checks it against
 * the balances and opens the build button only when it can be paid. The choice leaves as a
 * QuickSelectBuild signal, which the panel of the free plot listens to.
 */
#include "settlement/focus/BuildingContributionQuickSelect.h"

#include "app/localization/LocalizationManager.h"
#include "economy/Goods.h"
#include "economy/cards/DevCardCollection.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "runtime/math/FirstOrNull.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

using Card::CardProto;

static const ShownBy<BuildingContributionQuickSelect> kRow{kQuickSelect,
                                                           {.behind = Behind::Screen, .music = std::nullopt}};

void BuildingContributionQuickSelect::OnCreate() {
    constexpr size_t kSlots = 6;
    OnTap(_backButton, &BuildingContributionQuickSelect::GoBack);
    OnTap(_buildButton, &BuildingContributionQuickSelect::OnBuildClicked);
    // Nothing is chosen yet, and OnBuildClicked reads _selectedCard without a check.
    _buildButton->SetInteractable(false);
    _toast->ShowPositionY = -160;  // from the upper edge
    _toast->HidePositionY = 100;
    _cards->Show<ContributionBuildingCard>(kSlots, [this](ContributionBuildingCard& slot, size_t) {
        // CreateCards below walks _slots, so the grid has to make its slots first.
        _slots.push_back(&slot);
        slot.Toggled.Add(*this, [this, &slot] { OnCardSelected(slot); });
    });
    CreateCards();
}

void BuildingContributionQuickSelect::CreateCards() {
    _list->Refresh();
    const auto& suggested = _list->SuggestedCardProtos();
    // The shorter of the two lists decides. With 4 suggestions the last two of the 6 slots get no
    // card, and with 9 the last three suggestions are left out.
    for (size_t i = 0; i < std::min(_slots.size(), suggested.size()); ++i) {
        const CardProto& card = *suggested[i];
        const int held = card.type() == Card::PERSONAL_SETTLEMENT ? 0 : _collection->CountHeld(card.id());
        _slots[i]->SetCard(card);
        _slots[i]->SetAmount(held, !HasResourceRequirements(card));
    }
}

// It comes first.
void BuildingContributionQuickSelect::OnOpen(const std::string& suggestedCardId) {
    // Slots that were never filled have no card, so that is checked before the id.
    const auto slot = std::ranges::find_if(
        _slots, [&](auto* slot) { return slot->Card() && slot->Card()->id() == suggestedCardId; });
    if (slot == _slots.end()) return;
    (*slot)->SetRecommended(true);
    (*slot)->Host().SetSiblingIndex(0);
    // Keeps _slots in the order on the screen: with the third of A, B, C recommended it becomes C,
    // A, B, and the others keep their sequence.
    std::rotate(_slots.begin(), slot, slot + 1);
}

// Less than a card of something costs nothing.
bool BuildingContributionQuickSelect::HasResourceRequirements(const CardProto& card) const {
    // FindMissing names something that falls short, so null means that the whole cost is covered.
    return !FindMissing(card.cost().resource_bundle(), _inventory->Balances());
}

void BuildingContributionQuickSelect::OnCardSelected(ContributionBuildingCard& selected) {
    _toast->HideToast();
    // One card at a time; all of its copies are the same choice.
    for (ContributionBuildingCard* slot : _slots)
        if (!selected.IsSelected() || slot->Card() != selected.Card()) slot->Select(false);
    if (!selected.IsSelected()) return;
    const bool canPay = HasResourceRequirements(*selected.Card());
    _buildButton->SetInteractable(canPay);
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    if (!canPay) return _toast->ShowToastFailure(texts.Text("Resources Missing"));
    // Set only for a card that can be paid, in the same call that opens the build button. That is
    // why the button can't be tapped while this is still null.
    _selectedCard = selected.Card();
    if (selected.IsRecommended()) _toast->ShowToastSuccess(texts.Text("Recommended Action"));
}

void BuildingContributionQuickSelect::OnBuildClicked() {
    // The signal only refers to the card, which belongs to the suggestion list, and it goes out
    // before this screen closes.
    Fire(QuickSelectBuild{*_selectedCard});
    GoBack();
}

}  // namespace Orvex
