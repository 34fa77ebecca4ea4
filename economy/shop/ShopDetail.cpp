/*
 * Shows the items of a shop section one at a time and lets the player buy them or take them for
 * free. Prepare loads the store, Gather collects the offers that stand beside the wanted item and
 * keeps their looks in _siblings, and Tell reads that map to describe an item, so Gather has to
 * run first for the layout's details to appear. Act hands the purchase to StorePurchases.
 * Meanwhile _shown and _hasBought keep what was looked at and tried, and OnDestroy tells from them
 * how the visit ended.
 */
#include "app/screens/ScreenHistoryManager.h"
#include "economy/Goods.h"
#include "economy/Showcase.h"
#include "economy/cards/Tickets.h"
#include "economy/shop/StoreOffers.h"
#include "economy/shop/StorePurchases.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/text/IconText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/StoreRules.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

using Inventory::LimitsProto;
using Npc::StoreItemProto;

// Room that can be bought, up to a limit.
struct Space {
    StoreItemProto::Type type;
    int (*room)(const LimitsProto&);
    int32_t (GameMasterTemplateUpdate::*most)() const;
};
// TellRoom finds its row here by the item's type; a type without a row gets no facts about room.
// The lambdas capture nothing, so they convert to plain function pointers, but only if they return
// exactly int, which the cast for badges makes certain.
static constexpr Space kSpaces[] = {
    {StoreItemProto::RESOURCE_SPACE, [](const LimitsProto& limits) { return limits.resource_limit(); },
     &GameMasterTemplateUpdate::CapLimitResources},
    {StoreItemProto::CARD_SPACE, [](const LimitsProto& limits) { return limits.dev_card_limit(); },
     &GameMasterTemplateUpdate::CapLimitCards},
    {StoreItemProto::QUEST_SPACE, [](const LimitsProto& limits) { return limits.quest_limit(); },
     &GameMasterTemplateUpdate::CapLimitQuest},
    {StoreItemProto::BADGE_SPACE, [](const LimitsProto& limits) { return int(limits.badge_limit()); },
     &GameMasterTemplateUpdate::CapLimitBadges},
    {StoreItemProto::MINIGAME_CARD_SPACE,
     [](const LimitsProto& limits) { return limits.minigame_card_limit(); },
     &GameMasterTemplateUpdate::CapLimitMinigames},
    {StoreItemProto::TRADEBOX_SPACE, [](const LimitsProto& limits) { return limits.tradebox_limit(); },
     &GameMasterTemplateUpdate::CapTradeboxes},
};

using ItemEvent = OrvexTelemetry::ShopItemEventType;

// The offers of a section, one by one.
class ShopDetail : public Exhibition {
    std::string Title() const override { return "Shop"; }

    Task<bool> Prepare(const Showing& at) override {
        _npcId = at.npcId;
        const auto screens = _history->ScreenHistory();
        // Takes the last entry for this screen itself, so a history of A, B, C gives B. With a
        // single entry or none, _from stays empty.
        _from = screens.size() > 1 ? screens[screens.size() - 2] : "";
        if (_from == kBoosts) _from += "_" + at.CardId;
        RecordVisit(true);
        const bool isLoaded = co_await _offers->Load();
        _shown = at.CardId;
        // Must wait for the load, because Record looks up the item's gold price in the store.
        Record(_shown, ItemEvent::Enter);
        co_return isLoaded;
    }
    std::vector<std::string> Gather(const std::string& id) override {
        std::vector<std::string> ids;
        // Looks of an earlier section must not linger, since Tell would still find them by id.
        _siblings.clear();
        for (const auto& offer : _offers->SiblingsOf(id)) {
            ids.push_back(offer.item->id());
            _siblings[offer.item->id()] = offer.look;
        }
        return ids;
    }
    // Never null: an unknown id gives the empty default item, so callers can read its fields
    // without a check. The reference points into the store's own list and lasts only until that is
    // loaded anew.
    const StoreItemProto& Find(const std::string& id) const {
        const StoreItemProto* item = _offers->Find(id);
        return item ? *item : StoreItemProto::default_instance();
    }
    void Fill(CardView& view, const std::string& id) override { view.Show(_offers->LookOf(Find(id))); }

    Exhibit Tell(const std::string& id) override {
        const StoreItemProto& item = Find(id);
        // An id that Gather didn't collect gets an empty look here. Then Contents falls back on
        // what the item itself holds, and no old price is shown.
        const JsonStoreSectionItem& look = _siblings[id];
        Exhibit exhibit{.title = Text(item.title_loc_key().empty() ? item.title() : item.title_loc_key())};
        exhibit.text =
            Text(item.description_loc_key().empty() ? item.description() : item.description_loc_key());
        exhibit.contents = Contents(item, look);
        // A charge without a good means that the item is free; the button, the ticket clock and
        // _wasFree all go by that.
        const Charge price = ChargeOf(item);
        if (price.good) AddAmount(exhibit.price, price.good->type, price.amount);
        exhibit.action = price.good ? "Buy" : "Take it";
        if (!look.OriginalPrice.empty()) exhibit.facts.push_back({"", "<s>" + look.OriginalPrice + "</s>"});
        // Items without a time gate give no value and so no clock.
        if (const auto left = _offers->TimeLeft(item)) {
            exhibit.facts.push_back({"clock", _texts->FormatTime(*left)});
            exhibit.isTimed = true;
        }
        // Goes by the plain title, not the translated one, so the player's language makes no
        // difference. Only free items come this far.
        if (!price.good && ToLower(item.title()).find("ticket") != std::string::npos) {
            exhibit.facts.push_back({"clock", TimeOfDayTickets()});
            exhibit.isTimed = true;
        }
        if (item.type() == StoreItemProto::CLEAR_PPP_TILES) TellOfGardens(price, exhibit);
        // Both calls may set the notice, and the later one wins: an item that can't be bought
        // again yet says so even if the player's room is already at its limit.
        TellRoom(item, exhibit);
        TellNextPurchase(item, exhibit);
        return exhibit;
    }

    // They are gone for good.
    void TellOfGardens(const Charge& price, Exhibit& exhibit) const {
        // With nothing to remove, the notice replaces the warning and the price beneath it.
        if (_inventory->Held().Get<Inventory::PersonalParkPlayTileContainerProto>().tiles().empty()) {
            exhibit.notice = Text("You have no Personal Garden tiles to remove.");
            return;
        }
        exhibit.warning = Text("This is a <b>permanent action</b>.");
        if (price.good) exhibit.warning += "\n" + IconText(price.good->icon) + " " + NumberText(price.amount);
    }
    void TellRoom(const StoreItemProto& item, Exhibit& exhibit) const {
        const auto* space = std::ranges::find(kSpaces, item.type(), &Space::type);
        if (space == std::end(kSpaces)) return;
        const int room = space->room(_inventory->Held().Get<Inventory::PlayerStatsProto>().limits());
        // The outer brackets are needed, as a call binds more tightly than the member pointer
        // operator. The arrow binds more tightly still, so space->most is read first.
        const int most = ((*_gameMaster).*space->most)();
        // Without a positive limit there is nothing to compare with, and every player would seem
        // to be full.
        if (most <= 0) return;
        exhibit.facts.push_back({"", Text("Current") + ": " + NumberText(room)});
        exhibit.facts.push_back({"", Text("Limit") + ": " + NumberText(most)});
        if (room >= most) exhibit.notice = Text("You already have the most you can carry of this.");
    }
    void TellNextPurchase(const StoreItemProto& item, Exhibit& exhibit) const {
        // There are three outcomes. No value means never again, a time that has passed means that
        // it can be bought now, and a later time means waiting: with next at 1000 and the clock at
        // 940, left is 60 and the notice counts that down.
        const auto next = NextPurchase(item, _inventory->Held().Get<Inventory::PurchasedItemsProto>(),
                                       _gameMaster->PlayerProperties().daily_stats_starting_hour());
        const int64_t left = next ? *next - Utils::Epoch::CurrentLong() : 0;
        if (!next) exhibit.notice = Text("You have this already.");
        if (left <= 0) return;
        exhibit.notice = _texts->Format("Again in {0}", _texts->FormatTime(left));
        exhibit.isTimed = true;
    }
    // What comes in the crate.
    std::vector<Exhibit::Fact> Contents(const StoreItemProto& item, const JsonStoreSectionItem& look) const {
        std::vector<Exhibit::Fact> facts;
        // The layout's own lines come first. A Quantity of "3" and a Text of "Tickets" become "3
        // Tickets"; without a quantity the space goes too.
        for (const JsonBundleDisplayItem& line : look.BundleDisplay)
            facts.push_back({_offers->PictureOf(line),
                             (line.Quantity.empty() ? "" : line.Quantity + " ") +
                                 Text(line.Text_Loc_Key.empty() ? line.Text : line.Text_Loc_Key)});
        // Either the layout's lines or the item's contents are listed, never both, or the same
        // things would appear twice.
        if (!facts.empty()) return facts;
        // Reached when the layout has no lines: currencies in the order of AllGoods, leaving out
        // those with amount zero, and then the cards.
        const auto currencies = _offers->CurrenciesIn(item);
        for (const Good& good : AllGoods())
            if (const int amount = Amount(currencies, good.type))
                facts.push_back({good.icon, Text(good.name) + ": " + AmountText(good.type, amount)});
        for (const Card::CardProto* card : _offers->CardsIn(item))
            facts.push_back({LookOf(*card, *_buildings).picture, Text(TitleOf(*card))});
        return facts;
    }

    Task<BasePlatformApiResponse> Act(const std::string& id, int) override {
        // Telemetry sees each item as entered and quit, so moving to another one closes the former
        // before the new one is confirmed.
        if (id != _shown) {  // they have leafed on
            Record(_shown, ItemEvent::Quit);
            Record(_shown = id, ItemEvent::Enter);
        }
        Record(id, ItemEvent::Confirm);
        // Set before the outcome is known: from here on Buy itself fires Success or Fail, and
        // OnDestroy must not add a Cancelled.
        _hasBought = true;
        // Kept now for Farewell, which is given no item to look at.
        _wasFree = !ChargeOf(Find(id)).good;
        return _purchases->Buy(Find(id), _npcId);
    }
    void Record(const std::string& id, ItemEvent event) const {
        if (_telemetry)
            _telemetry->RecordShopItemEvent(id, Price(Find(id), Resource::GOLD), event,
                                            _inventory->Balances().gold());
    }
    // Who comes here from elsewhere has come to the shop.
    void RecordVisit(bool isOpening) const {
        if (_telemetry && _from != kIapShop) _telemetry->RecordShopEvent(isOpening, _from);
    }
    // Whoever waits for a purchase learns that there was none.
    void OnDestroy() override {
        // Empty until Prepare has heard from the store, and then there is no item to quit or
        // cancel.
        if (_shown.empty()) return;
        if (!_hasBought) {
            Record(_shown, ItemEvent::Quit);
            Fire(ItemPurchasedSignal{ItemPurchasedSignal::Cancelled, _shown});
        }
        RecordVisit(false);
        Fire(BackFromIAPScreenSignal{});
    }
    std::string Farewell() const override { return Text(_wasFree ? "It is yours!" : "Purchased"); }
    std::string Refusal(const BasePlatformApiResponse& reply) const override {
        return _purchases->Refusal(reply);
    }

    Inject<BuildingMappings> _buildings;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _history;
    Inject<StoreOffers> _offers;
    Inject<StorePurchases> _purchases;
    std::map<std::string, JsonStoreSectionItem> _siblings;
    std::string _npcId, _shown;
    // For the boosts screen the card's id is added after an underscore.
    std::string _from;  // the screen before
    bool _hasBought = false, _wasFree = false;
};
static const ExhibitedIn<ShopDetail> kRow{kIapShopDetail, {.behind = Behind::Map | Behind::Objects}};

}  // namespace Orvex
