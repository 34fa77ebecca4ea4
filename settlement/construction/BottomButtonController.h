#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "settlement/board/ConfirmButtonState.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardProspects;
class InventoryManager;
class PlayerInventoryUpdate;

// Does the next thing with the card in the middle, and with how many copies.
class BottomButtonController : public Component {
public:
    Slot<Button> subtractButton{this, "subtractButton"}, confirmButton{this, "confirmButton"},
        addButton{this, "addButton"};

    void OnCreate() override;
    void UpdateView(const Card::CardProto& card, ConfirmButtonState state);
    // Copies that the player is about to give: at first as many as there are and fit.
    int Contributions() const { return _contributions; }
    void IncreaseContribution() { Choose(_contributions + 1); }
    void DecreaseContribution() { Choose(_contributions - 1); }
    // Nothing can be pressed until another card has come to the middle.
    void InvokeSwipeTutorial();

private:
    void ShowState(const Card::CardProto& card, ConfirmButtonState state);
    void AskForGold(int gold);
    void Choose(int contributions);

    Slot<Label> _disabledText{this, "disabledText"};
    Inject<CardProspects> _prospects;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    int _contributions = 1, _most = 1;
    int _gold = 0;  // the price, if it is paid that way
    bool _inSwipeTutorial = false;
};

}  // namespace Orvex
