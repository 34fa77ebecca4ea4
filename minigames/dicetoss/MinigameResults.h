#pragma once

#include "economy/cards/CardView.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class InventoryManager;
class ModuleSpawner;
class PlayerInventoryUpdate;

// What a game with a card has brought, die by die, and the best card to go on with.
class MinigameResults : public Component {
public:
    // Until the player has seen enough: the uid of the card that is played next, or none.
    Task<std::string> Tell(std::string verdict, Iap::DiceTossMinigameRequestProto toss,
                           Inventory::RewardsProto rewards, const Card::CardProto& played, bool isFirst);
    bool IsOpen() const { return Host().Active(); }
    void Quit() { _isDone = true; }

    void OnCreate() override;

private:
    void ShowDice(const Iap::DiceTossMinigameRequestProto& toss);
    std::string ShowNext(const std::string& playedUid, const Card::CardProto& played);

    Slot<Label> _verdict{this, "verdict"}, _won{this, "won"}, _more{this, "more"};
    Slot<Column> _rows{this, "rows"};
    Slot<Node> _nextGame{this, "nextGame"}, _buttons{this, "buttons"};
    Slot<CardView> _nextCard{this, "nextCard"};
    Slot<Button> _nextButton{this, "nextButton"}, _quitButton{this, "quitButton"};
    Inject<CardApi> _cards;
    Inject<InventoryManager> _inventory;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerInventoryUpdate> _update;
    bool _isDone = false, _goesOn = false;
};

}  // namespace Orvex
