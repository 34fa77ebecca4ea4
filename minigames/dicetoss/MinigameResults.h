#pragma once

#include "economy/cards/CardView.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class InventoryManager;
class ModuleSpawner;
class PlayerInventoryUpdate;
struct TossCounts;

// What one die has brought.
class DieRewards : public Component {
public:
    void Show(const Iap::DiceTossMinigameRollProto& roll);
    // They appear one after the other.
    void PlayIntro();

private:
    Slot<Picture> _die{this, "die"};
    Slot<Label> _missed{this, "missed"};
    Slot<Row> _tokens{this, "tokens"};
};

// What a game with a card has brought, die by die, and the best card to go on with.
class MinigameResults : public Component {
public:
    // Until the player has seen enough: the uid of the card that is played next, or none.
    Task<std::string> Tell(TossCounts score, Iap::DiceTossMinigameRequestProto toss,
                           Inventory::RewardsProto rewards, const Card::CardProto& played, bool isFirst);
    bool IsOpen() const { return Host().Active(); }
    void Quit() { _isDone = true; }

    void OnCreate() override;

private:
    Task<> ShowDice(Iap::DiceTossMinigameRequestProto toss);
    std::string ShowNext(const std::string& playedUid, const Card::CardProto& played);

    Slot<Label> _verdict{this, "verdict"}, _summary{this, "summary"}, _won{this, "won"}, _more{this, "more"};
    Slot<Column> _rows{this, "rows"};
    Slot<Node> _nextGame{this, "nextGame"}, _buttons{this, "buttons"};
    Slot<CardView> _nextCard{this, "nextCard"};
    Slot<Button> _nextButton{this, "nextButton"}, _quitButton{this, "quitButton"};
    Inject<CardApi> _cards;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<PlayerInventoryUpdate> _inventory;
    Task<> _intro;
    bool _isDone = false, _goesOn = false;
};

}  // namespace Orvex
