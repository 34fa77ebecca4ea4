#pragma once

#include "economy/EconomySignals.h"
#include "economy/cards/CardView.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class PlayerInventoryUpdate;
class SeasonStarters;

// A collected card, large, among all others of its category.
inline constexpr ScreenId<Showing> kAlmanacCard{"AlmanacFocusedScreen"};

// One kind of cards, sorted as its button says.
class AlmanacCategoryDisplayUi : public Component {
public:
    Slot<Label> title{this, "title"}, count{this, "count"};
    Slot<Button> sortButton{this, "sortButton"};
    Slot<Grid> cards{this, "cards"};
    bool isByRarity = false;
};

// A card among them, with a button that tells what it does where a tap only chooses it.
class AlmanacCardItemUi : public Component {
public:
    Slot<CardView> card{this, "card"};
    Slot<Button> infoButton{this, "infoButton"};
};

// The cards of the game by category: all of them, those not yet found as silhouettes; or what the player may
// take along into a new season.
class AlmanacDisplayUi : public Component {
public:
    HandlerList<const Card::CardProto&> Selected;  // one that has been collected
    HandlerList<const Card::CardProto&> Asked;     // by its info button

    void ShowAll() { Refresh(); }
    void ShowStarters() {
        _isForSeason = true;
        Refresh();
    }

private:
    struct Category;
    static const Category kCategories[];
    struct Entry {
        const Card::CardProto* card;
        bool isCollected;
    };
    std::vector<Entry> EntriesOf(const Category& category, bool isByRarity) const;
    void Refresh();
    void Fill(AlmanacCardItemUi& item, const Entry& entry);

    Slot<Column> _categories{this, "categories"};
    Inject<CardApi> _cards;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SeasonStarters> _starters;
    bool _isForSeason = false;
};

}  // namespace Orvex
