/*
 * Shows a pulsing mark for each kind of card that is full, asking the inventory manager again on
 * every inventory signal. The kind given to LeaveOut stays unmarked.
 */
#include "economy/widgets/InventoryHeaderAlerts.h"

#include "services/inventory/InventoryManager.h"

namespace Orvex {

void InventoryHeaderAlerts::OnCreate() {
    On<InventoryApiUpdatedSignal>(&InventoryHeaderAlerts::Update);
    // Endless, so it is started once here and not in Update.
    for (Picture* mark : {_cards.Get(), _resources.Get(), _games.Get()})
        Scale(mark->Host(), glm::vec3(1.2f), 0.3f).SetEase(Ease::InOutQuad).SetLoops(-1, Engine::Loop::Yoyo);
    Update();
}

void InventoryHeaderAlerts::LeaveOut(Kind counted) {
    _counted = counted;
    Update();
}

void InventoryHeaderAlerts::Update() {
    // As long as _counted is empty it differs from every kind, and no mark is held back.
    _cards->Show(_counted != Cards && _inventoryManager->DevCardsFull());
    _resources->Show(_counted != Resources && _inventoryManager->ResourceCardsFull());
    _games->Show(_counted != Games && _inventoryManager->MiniGameCardsFull());
}

}  // namespace Orvex
