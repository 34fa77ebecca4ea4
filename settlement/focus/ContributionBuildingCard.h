#pragma once

#include "economy/cards/CardView.h"

namespace Orvex {

class PlayerInventoryUpdate;

// One building card among others of which the player chooses one. Chosen, it tells what it costs. Nothing
// shows before it has a card.
class ContributionBuildingCard : public Component {
public:
    HandlerList<> Toggled;  // by the player

    void SetCard(const Card::CardProto& card);
    const Card::CardProto* Card() const { return _cardProto; }
    void SetRecommended(bool recommended);
    bool IsRecommended() const { return _isRecommended; }
    // Copies that the player holds; red when he can't pay what the card costs.
    void SetAmount(int amount, bool evil);
    void Select(bool select);
    bool IsSelected() const { return _isSelected; }

    void OnCreate() override;

private:
    Slot<CanvasGroup> _group{this, "group"};
    Slot<CardView> _card{this, "card"};
    Slot<Label> _amount{this, "amount"}, _recommendedIcon{this, "recommendedIcon"};
    Slot<Row> _miniResources{this, "miniResources"};
    Inject<PlayerInventoryUpdate> _inventory;
    const Card::CardProto* _cardProto = nullptr;
    bool _isSelected = false, _isRecommended = false;
};

}  // namespace Orvex
