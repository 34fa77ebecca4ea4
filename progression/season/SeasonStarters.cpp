/*
 * Keeps the ids of the cards chosen for the next season and sends them when it is joined. CanTake
 * decides which cards qualify, Most turns that into the limit, and Toggle and IsSure both go by
 * it. Join empties the choice only on success, so a failed attempt can be repeated with the same
 * cards.
 */
#include "progression/season/SeasonStarters.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/season/SeasonRewards.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

bool SeasonStarters::CanTake(const Card::CardProto& card) const {
    return !card.inactive() && IsTransferable(card, _gameMaster->TransferableCards()) &&
           _inventory->Held().Find<Inventory::CatalogCardProto>(card.id());
}

size_t SeasonStarters::Most() const {
    const auto there =
        std::ranges::count_if(_cards->CardList(), [this](const auto& card) { return CanTake(card); });
    // With 3 cards to take and 5 allowed, this is 3.
    return size_t(std::min<int64_t>(there, _gameMaster->MaxCardTransfers()));
}

void SeasonStarters::Toggle(const std::string& card) {
    // Erasing comes first, so a chosen card can be put back even at the limit, where a new one is
    // ignored.
    if (!_chosen.erase(card) && _chosen.size() < Most()) _chosen.insert(card);
}

Task<bool> SeasonStarters::IsSure(Scoped& asker) {
    // Most is counted anew at each call and can fall below the number chosen; >= then keeps the
    // subtraction below from wrapping.
    if (_chosen.size() >= Most()) co_return true;
    const size_t more = Most() - _chosen.size();
    const std::string left = more == 1 ? _texts->Text("You can take one more card along.")
                                       : _texts->Format("You can take {0} more cards along.", more);
    const std::string headline = more == 1 ? _texts->Text("One Season Starter choice remains!")
                                           : _texts->Format("{0} Season Starter choices remain!", more);
    co_return co_await Confirm(asker, headline, left, "Join");
}

Task<bool> SeasonStarters::Join() {
    const bool isJoined = co_await _season->Join({_chosen.begin(), _chosen.end()});
    if (isJoined) _chosen.clear();
    co_return isJoined;
}

}  // namespace Orvex
