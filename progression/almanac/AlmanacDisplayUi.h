#pragma once

#include <set>

#include "economy/EconomySignals.h"
#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

class CardApi;
class CardView;
class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;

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

// The cards of the game by category: all of them, those not yet found as silhouettes; or what the player may
// take along into a new season.
class AlmanacDisplayUi : public Component {
public:
    HandlerList<const Card::CardProto&> Selected;  // one that has been collected

    void ShowAll() { Refresh(); }
    void ShowTransferable() {
        _isForSeason = true;
        Refresh();
    }
    void Pick(const std::string& card, bool picked);
    const std::set<std::string>& Picked() const { return _picked; }
    size_t Count() const;  // that can be chosen

private:
    struct Category;
    static const Category kCategories[];
    struct Entry {
        const Card::CardProto* card;
        bool isCollected;
    };
    std::vector<Entry> EntriesOf(const Category& category, bool isByRarity) const;
    void Refresh();
    void Fill(CardView& view, const Entry& entry);

    Slot<Column> _categories{this, "categories"};
    Inject<CardApi> _cards;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerInventoryUpdate> _inventory;
    std::set<std::string> _picked;
    bool _isForSeason = false;
};

}  // namespace Orvex
