/*
 * Gives back the card of a settlement or garden that was placed where it may not stand. Placements
 * wait in _queue; Next shows the front one, and Claim fetches its loot, marks its tutorial step as
 * completed and moves on. The screen goes back when the queue is empty.
 */
#include "world/objects/panels/InvalidPlacementUi.h"

#include "guide/TutorialSteps.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

static const ShownBy<InvalidPlacementUi> kRow{kInvalidPlacement, {.behind = Behind::Screen}};

namespace {

struct Refund {
    const char *card, *lootPack, *step, *text;
};
// Both refunds are static, so the reference stays valid while Claim waits and after the queue
// entry is erased.
const Refund& RefundFor(const SpawnedInvalidPlacement& placement) {
    static const Refund kSettlement{
        Known::Cards.SoloSettlement, Known::Loot.SoloSettlementBack,
        SideTutorialSteps::INVALID_PLACEMENT_PERSONAL_SETTLEMENT,
        "Your settlement can't stay where it was. Take it back and find it a better place."};
    static const Refund kGarden{
        Known::Cards.Garden, Known::Loot.GardenBack, SideTutorialSteps::INVALID_PLACEMENT_RESOURCE_GARDEN,
        "Your garden can't stay where it was. Take it back and find it a better place."};
    return placement.InvalidPPP ? kGarden : kSettlement;
}

}  // namespace

bool InvalidPlacementUi::IsNeeded(const InventoryManager& inventory,
                                  const SpawnedInvalidPlacement& placement) {
    // The completed step is the record that this kind was given back. Settlement and garden have
    // separate steps, so one doesn't block the other.
    return !inventory.IsTutorialStepCompleted(RefundFor(placement).step) &&
           inventory.IsClientFeatureAvailable(ClientFeatureFlags::INVALID_PLACEMENT_REFUND);
}

void InvalidPlacementUi::OnCreate() { OnTap(_closeButton, &InvalidPlacementUi::Claim); }

void InvalidPlacementUi::OnOpen(const SpawnedInvalidPlacement& placement) {
    // If opened again while a placement is shown, the new one lines up behind it.
    _queue.push_back(placement);
    Next();
}

void InvalidPlacementUi::Next() {
    if (_queue.empty()) return GoBack();
    const Refund& refund = RefundFor(_queue.front());
    // If the card can't be found, the text and button still appear, so the refund can be claimed.
    if (const auto* card = Scope().Get<CardApi>().GetCardProtoById(refund.card)) _card->Show(*card);
    _text->SetTextKey(refund.text);
    _closeButton->SetInteractable(true);
}

// Whatever fails can be tried again: what was granted already counts as done.
Task<> InvalidPlacementUi::Claim() {
    // Needs an entry in the queue, which Next makes sure of before it enables the button.
    const Refund& refund = RefundFor(_queue.front());
    // A second tap during the wait would ask for the same loot again.
    _closeButton->SetInteractable(false);
    const auto granted = _inventoryApi->GrantTutorialLoot(refund.lootPack);
    co_await _deals->Follow(granted);
    if (granted.Success()) {
        _inventoryApi->AddPlayerCompletedTutorialStep(refund.step);
        Fire(RewardsCollectedSignal{granted->rewards(), RewardsCollectedSignal::ScreenSpace});
        // The entry leaves only after success; on failure it stays at the front for the next tap.
        _queue.erase(_queue.begin());
        co_return Next();
    }
    _closeButton->SetInteractable(true);
}

}  // namespace Orvex
