#pragma once

#include "economy/cards/BuildingEffectListSpawner.h"
#include "settlement/construction/BuildAction.h"
#include "settlement/focus/ContributionProgress.h"
#include "settlement/focus/FocusedView.h"
#include "world/hud/GoldButton.h"

namespace Orvex {

class BuildingCardSuggestionList;
class CardProspects;

// What the panels of buildings and of free plots have in common: a building with what it does, its card, and
// at home the gold that has to come with it.
class BuildingPanel : public FocusedView {
public:
    void OnCreate() override;

protected:
    void ShowBuilding(const Building::BuildingProto& building);
    // What one contribution takes. Says so when the player has too little.
    void AskFor(const Card::CardProto& card);
    bool IsHome() const;
    // The one that stands or would stand there; may be null.
    virtual const Card::CardProto* Card() const = 0;

    void OnCardSwiperCompleted() override;
    void OnInfoClicked() override;

    Slot<BuildAction> _action{this, "action"};
    Slot<ContributionProgress> _progress{this, "progress"};
    Slot<BuildingEffectListSpawner> _effects{this, "effects"};
    Slot<GoldButton> _goldButton{this, "goldButton"};
    Slot<Label> _gold{this, "gold"};

    Inject<BuildingApi> _buildings;
    Inject<BuildingCardSuggestionList> _list;
    Inject<CardProspects> _prospects;

private:
    void OnPurchase();

    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
