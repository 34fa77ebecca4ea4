/*
 * Declares the screen for cards and goods, the views that it fills and the page data that opens
 * it. The screen keeps little state of its own: the tab, a restriction and the picks; everything
 * else is read from the injected services at each Refresh. Sections hold card views and goods have
 * rows, both filled by callbacks that the lists call.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "app/widgets/SortPicker.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "economy/cards/InventorySalvage.h"
#include "economy/cards/InventoryTutorialController.h"
#include "economy/widgets/InventoryHeaderAlerts.h"
#include "economy/widgets/ResourcesUi.h"
#include "economy/widgets/RoadPieceMeter.h"
#include "guide/ModuleSpawner.h"

namespace Orvex {

class CardDeals;
class Deals;
class PlayerProfileManager;
class SeasonUtility;
class WendraTips;
// Declared with its underlying type so that Has can take it by value; the type has to match the
// one in the definition.
enum class ClientFeatureFlags : int32_t;

// A heading and the cards below it.
class CardSection : public Component {
public:
    // The hint is hidden when it has no text, and the bonus unless it is above 1.
    Slot<Label> header{this, "header"}, count{this, "count"}, hint{this, "hint"}, bonus{this, "bonus"};
    Slot<ListSection> cards{this, "cards"};
};

// One kind of goods: how much there is, and what for.
class GoodsRow : public Component {
public:
    // Takes taps for tickets alone; other goods have no handler.
    Slot<Button> face{this, "face"};
    Slot<Picture> icon{this, "icon"};
    Slot<Label> name{this, "name"}, use{this, "use"}, count{this, "count"};
    // Pieces towards the next card, hidden when none are left over.
    Slot<ProgressBar> progress{this, "progress"};
};

struct BackpackPage {
    std::string CardId = {};                              // the name of a tab
    std::optional<BuildingRestriction> restriction = {};  // cards that don't keep to it can't be chosen
};

// Everything that the player holds. A long press on a card begins to choose some for salvage.
class Backpack : public ScreenFor<BackpackPage> {
public:
    // The values serve as indices into the toggles, the rooms and the shop items, so their order
    // is shared by all of these.
    enum Tab { Buildings, Games, Special, Goods };

    void OnCreate() override;
    void OnOpen(const BackpackPage& page) override;
    void OnReturn() override;
    void OnEnable() override;
    void OnBackKey() override;

private:
    struct Section;
    // Declared without a size, since Section is complete only in the source file that defines
    // both.
    static const Section kSections[];

    void ShowTab(int tab);
    void Refresh();
    bool Has(ClientFeatureFlags feature) const;
    void ShowSections();
    void ShowHeader(CardSection& view, const Section& section, size_t count);
    void ShowGoods();
    void ShowTrade();
    void ShowRoom();
    void ShowTip();
    void BuyRoom();
    void Fill(CardView& view, const CardStack& stack, bool isOffered);
    void Look(const Card::CardProto& card);
    void ShowPages(bool shown);
    // The second value is passed on with the signal: true after a salvage that went through, false
    // on a start or a cancel.
    void SetChoosing(bool choosing, bool confirmed = false);
    void Choose(const Card::CardProto& card);
    void ShowChosen();
    Task<> Salvage();

    Slot<Button> _backButton{this, "backButton"}, _chooseButton{this, "chooseButton"},
        _moreRoomButton{this, "moreRoomButton"}, _tradeButton{this, "tradeButton"},
        _boxesButton{this, "boxesButton"};
    Slot<Toggle> _buildingsToggle{this, "buildingsToggle"}, _gamesToggle{this, "gamesToggle"},
        _specialToggle{this, "specialToggle"}, _goodsToggle{this, "goodsToggle"};
    Slot<ToggleGroup> _tabs{this, "tabs"};
    Slot<SortPicker> _sort{this, "sort"};
    Slot<Label> _room{this, "room"};
    Slot<Label> _heading{this, "heading"};
    Slot<ResourcesUi> _summary{this, "summary"};  // in its place, once the player has scrolled
    Slot<InventoryHeaderAlerts> _alerts{this, "alerts"};
    Slot<ScrollView> _scroll{this, "scroll"};
    Slot<ListSection> _goods{this, "goods"};
    Slot<Column> _sections{this, "sections"};
    // The tools are hidden on the goods tab, the tip whenever none is due.
    Slot<Node> _tools{this, "tools"}, _tip{this, "tip"};
    Slot<CanvasGroup> _pages{this, "pages"};  // what leads to other cards
    Slot<InventorySalvage> _salvage{this, "salvage"};
    Slot<Label> _tipText{this, "tipText"};
    Slot<Button> _tipButton{this, "tipButton"};
    Slot<ListFace> _face{this, "face"};
    Slot<RoadPieceMeter> _roads{this, "roads"};

    Inject<CardApi> _cards;
    Inject<ModuleSpawner> _modules;
    Inject<CardDeals> _cardDeals;
    Inject<CraftingUtility> _crafting;
    Inject<Deals> _deals;
    Inject<DevCardCollection> _collection;
    Inject<Engine::StoredSettings> _settings;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerProfileManager> _gates;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<SeasonUtility> _season;
    Inject<WendraTips> _tips;

    int _tab = Buildings;
    // Replaced on each opening, so one without a restriction lifts the former.
    std::optional<BuildingRestriction> _restriction;
    // Keyed by the card's id. A count may be 0, after a tap past the last copy.
    std::map<std::string, int> _chosen;  // copies by card
    bool _choosing = false;
    // Kept so that a running one can be killed before the next starts on the same views.
    Tween _pulse, _pagesFade;
    // Set in OnCreate and used from then on without a check.
    Ref<InventoryTutorialController> _lessons;
    Flow _tradeHint;
};

}  // namespace Orvex
