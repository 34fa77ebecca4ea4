#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

struct Good;
class PlayerInventoryUpdate;

// The player's cards of one resource, as a pile and a number. Held against a price, the number turns red when
// there are too few. It follows the balance as long as it is enabled.
class ResourceCardUi : public Component {
public:
    int Tokens = 0;  // pieces, as last shown
    int CardCost = std::numeric_limits<int>::max();

    void Follow(const Good& good);
    int CardCount() const { return Cards(Tokens); }
    void UpdateDisplay(int totalTokens);

    void SetHasEnough(int requiredTokens);
    bool HasEnough() const { return _hasEnough; }
    bool CheckIfEnough(int requiredTokens) const { return CardCount() >= Cards(requiredTokens); }
    void Reset();

    void OnEnable() override;

private:
    int Cards(int tokens) const;

    Slot<Picture> _cardStack2{this, "cardStack2"}, _cardStack1{this, "cardStack1"},
        _mainCard{this, "mainCard"}, _noCardsIcon{this, "noCardsIcon"};
    Slot<Label> _cardCount{this, "cardCount"};
    Slot<ProgressBar> _nextCard{this, "nextCard"};
    Inject<PlayerInventoryUpdate> _inventory;
    const Good* _good = nullptr;
    bool _hasEnough = true;
};

}  // namespace Orvex
