#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/SortPicker.h"
#include "app/widgets/ToggleSwitch.h"
#include "runtime/data/Mappings.h"

namespace Orvex::Card {
class CardProto;
}

namespace Orvex {

class BuildingCardSuggestionList;
class CraftingUtility;
class DevCardCollection;
class SettlementModel;

// The build screen goes on with this card.
struct MoveCarouselToCardIdSignal {
    std::string CardId;
};

// One card: its building, how many copies the player holds, and what can be done with it.
class DeckListContent : public Component {
public:
    Slot<Button> face{this, "face"};
    Slot<Picture> picture{this, "picture"};
    Slot<Label> title{this, "title"}, use{this, "use"}, count{this, "count"};
};

// All cards that the build screen offers, in a list.
class DeckListView : public Screen {
public:
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;

private:
    void Refresh();
    void Fill(DeckListContent& row, const Card::CardProto& card);

    Slot<Button> _okayButton{this, "okayButton"};
    Slot<Label> _title{this, "title"}, _empty{this, "empty"};
    Slot<Toggle> _showCardsOnly{this, "showCardsOnly"};
    Slot<SortPicker> _sort{this, "sort"};
    Slot<ListSection> _cards{this, "cards"};
    Inject<BuildingCardSuggestionList> _list;
    Inject<BuildingMappings> _buildings;
    Inject<CraftingUtility> _crafting;
    Inject<DevCardCollection> _collection;
    Inject<SettlementModel> _model;
    std::vector<const Card::CardProto*> _shown;
    int _order = 0;
};

}  // namespace Orvex
