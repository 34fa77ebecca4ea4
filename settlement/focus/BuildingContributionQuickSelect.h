#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ToastDisplay.h"
#include "settlement/focus/ContributionBuildingCard.h"

namespace Orvex {

class BuildingCardSuggestionList;
class DevCardCollection;

// The player wants to build with that card.
struct QuickSelectBuild {
    const Card::CardProto& Card;
};

// The cards that fit the open settlement, side by side, to choose one for a plot in one tap.
class BuildingContributionQuickSelect : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& suggestedCardId) override;

private:
    void CreateCards();
    bool HasResourceRequirements(const Card::CardProto& card) const;
    void OnCardSelected(ContributionBuildingCard& selected);
    void OnBuildClicked();

    Slot<Button> _backButton{this, "backButton"}, _buildButton{this, "buildButton"};
    Slot<ToastDisplay> _toast{this, "toast"};
    Slot<Grid> _cards{this, "cards"};
    Inject<BuildingCardSuggestionList> _list;
    Inject<DevCardCollection> _collection;
    Inject<PlayerInventoryUpdate> _inventory;
    std::vector<ContributionBuildingCard*> _slots;
    const Card::CardProto* _selectedCard = nullptr;  // the last one that the player could pay
};

}  // namespace Orvex
