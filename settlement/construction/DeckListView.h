#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/SortPicker.h"
#include "app/widgets/ToggleSwitch.h"
#include "protocol/Forward.h"

namespace Orvex {

class BuildingApi;
class BuildingCardSuggestionList;
class CardProspects;
class CraftingUtility;
class DevCardCollection;
class PlayerInventoryUpdate;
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
    void OnOpen() override;

private:
    Task<> Refresh();
    void CreateContainers();
    void Fill(DeckListContent& row, const Card::CardProto& card);
    // The guide tells where cards come from that can't be crafted.
    void ShowHint();
    void HideHint();

    Slot<Button> _okayButton{this, "okayButton"}, _wendraCollapse{this, "wendraCollapse"};
    Slot<Panel> _wendraModal{this, "wendraModal"};
    Slot<ScrollView> _scroll{this, "scroll"};
    Slot<Label> _title{this, "title"}, _empty{this, "empty"};
    Slot<Toggle> _showCardsOnly{this, "showCardsOnly"};
    Slot<SortPicker> _sort{this, "sort"};
    Slot<ListSection> _cards{this, "cards"};
    Inject<BuildingCardSuggestionList> _list;
    Inject<BuildingApi> _buildings;
    Inject<CardProspects> _prospects;
    Inject<CraftingUtility> _crafting;
    Inject<DevCardCollection> _collection;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SettlementModel> _model;
    std::vector<const Card::CardProto*> _shown;
    glm::vec2 _hintAway{0};  // below the screen
    int _order = 0;
};

}  // namespace Orvex
