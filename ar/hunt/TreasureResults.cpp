/*
 * Shows what was found and redeems the treasure map when the player exits, with another try or a
 * way out for now if that fails.
 */
#include "ar/hunt/TreasureResults.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

Task<> TreasureResults::Run(int gems, std::string poiId) {
    _foundGems->SetText("+" + std::to_string(gems));
    _yourGold->SetText(std::to_string(_inventory->Balances().gold()));
    _problem->Hide();
    _laterButton->Hide();
    // The later button stays hidden until an attempt has failed. Choosing it ends the loop with
    // the map unredeemed.
    while (co_await Choice(*_exitButton, *_laterButton) == &*_exitButton) {
        _exitButton->SetInteractable(false);
        const auto reply = co_await _deals->Make([&] { return _harvestApi->RedeemTreasureMap(poiId); });
        // The answer may have got lost: then the map is gone all the same.
        if (reply.Success() || !_inventory->Held().Find<Inventory::TreasureMapProto>(poiId)) co_return;
        _exitButton->SetInteractable(true);
        _problem->Show();
        _laterButton->Show();
    }
}

}  // namespace Orvex
