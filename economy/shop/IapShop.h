/*
 * Declares the shop screen and the views it fills: a section with a header, a note and two lists,
 * and the offers in those lists. The views hold nothing but slots; what goes into them is decided
 * in IapShop. The screen keeps the layout it read, the current tab and the next end time, and
 * redraws from these.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/ListFace.h"
#include "economy/EconomySignals.h"
#include "economy/shop/StoreOffers.h"
#include "economy/widgets/CurrencyLabel.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class OrvexTelemetry;
class ScreenHistoryManager;

// An offer: wide with a line of text, or a tile beside others.
class ShopRow : public Component {
public:
    Slot<Button> face{this, "face"};
    Slot<Picture> picture{this, "picture"};
    Slot<Label> title{this, "title"}, text{this, "text", Need::Optional}, banner{this, "banner"},
        bubble{this, "bubble"};
    Slot<Button> buyButton{this, "buyButton"};
};
// Has the slots of a row but is a type of its own, so that the grid can ask for it by type while
// Fill serves both.
class ShopTile : public ShopRow {};

class ShopSection : public Component {
public:
    Slot<Label> header{this, "header"}, note{this, "note"};
    Slot<Column> rows{this, "rows"};
    Slot<Grid> tiles{this, "tiles"};
};

// Tabs, sections and offers as the game's settings lay them out.
class IapShop : public ScreenFor<ShopLink> {
public:
    void OnCreate() override;
    void OnOpen(const ShopLink& link) override;
    // Nothing is needed here, because OnEnable already reloads the offers.
    void OnReturn() override {}
    void OnEnable() override;
    void OnDestroy() override;

private:
    Task<> Load(bool refresh);
    Task<> Follow(std::string link);
    void ShowTab(int tab);
    void ShowSection(ShopSection& view, const JsonStoreSection& section);
    void Fill(ShopRow& row, const StoreOffers::Offer& offer);
    // Also moves _nextEnd, so ShowTab must set that to 0 before it goes through the sections.
    std::string NoteOf(const JsonStoreSection& section, const std::vector<StoreOffers::Offer>& offers);
    void RefuseTotems();
    void LogSections() const;

    Slot<Button> _backButton{this, "backButton"};
    Slot<CurrencyLabel> _gold{this, "gold"}, _research{this, "research"}, _explorer{this, "explorer"};
    Slot<ToggleGroup> _tabs{this, "tabs"};
    Slot<ScrollView> _scroll{this, "scroll"};
    Slot<Column> _sections{this, "sections"};
    Slot<ListFace> _face{this, "face"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    // May be absent, so test it before use.
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _history;
    Inject<ShopLayout> _layout;
    Inject<StoreOffers> _offers;

    // Indexed by _tab and in the same order as the toggles. It stays empty until OnOpen, which
    // OnEnable uses to tell whether to reload.
    std::vector<JsonStoreTab> _shown;
    std::string _from;  // the screen before
    int _tab = 0;
    int64_t _nextEnd = 0;  // when the first of this tab's timed offers goes, if there is one
};

}  // namespace Orvex
