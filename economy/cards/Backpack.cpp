/*
 * Draws the player's cards and goods on four tabs and lets him pick copies of cards to salvage.
 * Refresh redraws every part from the tab, the inventory and the picks, so handlers change that
 * state first and then call it, often through ShowTab or SetChoosing. A tap on a card leads to
 * Look, or to Choose while picking. Salvage turns the picks into single copies, waits for the
 * reply and leaves the choosing mode when it went well.
 */
#include "economy/cards/Backpack.h"

#include "app/localization/LocalizationManager.h"
#include "app/widgets/PageTurner.h"
#include "avatar/PersonRow.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "economy/cards/CardDeals.h"
#include "economy/cards/CardTakers.h"
#include "economy/cards/CardText.h"
#include "economy/cards/DeckProgress.h"
#include "economy/cards/WendraTips.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "engine/ui/Gestures.h"
#include "guide/Tutorial.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

using Card::CardProto;
using enum ClientFeatureFlags;

static const ShownBy<Backpack> kRow{kBackpack};

// One heading of a tab. A rarity of -1 marks a section that shows a plain count and disappears
// when it has no cards; the others tell how far research has come.
struct Backpack::Section {
    Tab tab;
    const char* header;  // of one rarity: "Rare: {0} of {1} researched"
    DevCardFilter filter;
    int rarity = -1;
};
// Sections appear in this order within their tab. Goods has none, so ShowSections draws nothing
// there and ShowGoods fills the tab.
constexpr Backpack::Section Backpack::kSections[] = {
    {Buildings, "Unlockable", DevCardFilter::Unlockable},
    {Buildings, "Legendary: {0} of {1} researched", DevCardFilter::LegendaryBuildingsWithTownHall, 4},
    {Buildings, "Epic: {0} of {1} researched", DevCardFilter::EpicBuildingsWithTownHall, 3},
    {Buildings, "Rare: {0} of {1} researched", DevCardFilter::RareBuildingsWithTownHall, 2},
    {Buildings, "Uncommon: {0} of {1} researched", DevCardFilter::UncommonBuildingsWithTownHall, 1},
    {Buildings, "Common: {0} of {1} researched", DevCardFilter::CommonBuildingsWithTownHall, 0},
    {Games, "Mini Games", DevCardFilter::Minigames},
    {Special, "Special", DevCardFilter::Special},
    {Special, "Hometown", DevCardFilter::PersonalSettlement},
    {Special, "Unidentified", DevCardFilter::Unidentified},
};

static bool IsTicket(const Good& good) {
    return good.type == Resource::FABLED || good.type == Resource::FABLED_TIMED;
}

void Backpack::OnCreate() {
    // Comes first because Refresh and OnReturn use the lessons without checking for them.
    _lessons = Host().Add<InventoryTutorialController>();
    OnTap(_backButton, &Backpack::OnBackKey);
    OnTap(_salvage->cancelButton, &Backpack::OnBackKey);
    OnTap(_salvage->salvageButton, &Backpack::Salvage);
    OnTap(_chooseButton, [this] { SetChoosing(true); });
    OnTap(_moreRoomButton, &Backpack::BuyRoom);
    OnTap(_tradeButton, [this] { Fire(WendraTradeSignal{}); });
    OnTap(_boxesButton, [this] { Open(kTradeBoxes); });
    OnTap(_tipButton, [this] {
        if (const WendraTip* tip = _tips->Find(_tab)) _tips->Dismiss(*tip);
        ShowTip();
    });
    int tab = 0;
    // The toggles stand in the order of Tab, since their position becomes the number that ShowTab
    // stores.
    for (auto* toggle : {&_buildingsToggle, &_gamesToggle, &_specialToggle, &_goodsToggle})
        (*toggle)->Changed.Add(*this, [this, tab = tab++](bool on) {
            // A toggle reports going off too; just the one that goes on picks the tab.
            if (on) ShowTab(tab);
        });
    // _tab starts as Buildings, so the toggle merely has to match it; OnEnable does the drawing.
    _buildingsToggle->SetOnWithoutNotify(true);
    _scroll->Host().Add<PageTurner>().SetTabs(*_tabs);
    const auto arrange = [this] {
        constexpr float kHeader = 300;  // from here on
        const bool isDown = _scroll->Content().AsRect()->AnchoredPosition().y > kHeader;
        _heading->Show(!isDown);
        _summary->Host().SetActive(isDown);
        _room->Show(!isDown);  // six amounts take all of the bar
    };
    _scroll->Changed.Add(*this, arrange);
    // Sets the header up before the first scroll, which would otherwise be the first to do it.
    arrange();
    _sort->SetUp("Orv.Sort.Cards", {"ABC", "RARITY", "DATE", "BEST"}, [this](int order) {
        // The number from the picker is cast as it is, so the labels above have to follow the
        // order of DevCardSort.
        _collection->order = DevCardSort(order);
        Refresh();
    });
}

bool Backpack::Has(ClientFeatureFlags feature) const {
    return _inventoryManager->IsClientFeatureAvailable(feature);
}

void Backpack::OnOpen(const BackpackPage& page) {
    _restriction = page.restriction;
    const std::string name = ToLower(page.CardId);
    const std::pair<const char*, Toggle*> tabs[] = {{"buildings", _buildingsToggle.Get()},
                                                    {"games", _gamesToggle.Get()},
                                                    {"special", _specialToggle.Get()},
                                                    {"goods", _goodsToggle.Get()}};
    // The page's name is compared in lower case, so "Goods" opens the goods. An unknown or empty
    // name leaves the tab as it was.
    for (const auto& [known, toggle] : tabs)
        if (name == known) toggle->SetOn(true);
    // The wanted tab may be on already, and then no toggle causes a redraw that would dim the
    // cards that break the restriction.
    if (_restriction) Refresh();
    OnReturn();
}

void Backpack::OnReturn() {
    _inventory->RequestInventoryAndPoiCollection();  // quietly, should that bring anything new
    // Who came for something looks around another time, and so does who can't craft yet.
    if (!Tutorial::IsRunning() && _lessons->WantedCard().empty() && Has(BACKPACK_CRAFT_TAB) &&
        !_inventoryManager->IsTutorialStepCompleted("BACKPACK_TUTORIAL"))
        Fire(BackpackTutorialDue{});
}

void Backpack::OnEnable() {
    // Each update redraws the whole screen but leaves _chosen alone, so picks outlast it.
    On<InventoryApiUpdatedSignal>(&Backpack::Refresh);
    Refresh();
}

void Backpack::OnBackKey() {
    // While choosing, the first step back just ends that; the cancel button of the salvage bar
    // takes the same way.
    if (_choosing)
        SetChoosing(false);
    else
        GoBack();
}

void Backpack::ShowTab(int tab) {
    _tab = tab;
    _scroll->SetNormalizedPosition({0, 1});
    // Picks don't carry over to another tab. SetChoosing refreshes by itself, hence no second
    // Refresh here.
    if (_choosing)
        SetChoosing(false);
    else
        Refresh();
}

void Backpack::Refresh() {
    ShowRoom();
    ShowTip();
    _tools->SetActive(_tab != Goods);
    _chooseButton->Show(Has(BACKPACK_SALVAGE) && !Tutorial::IsRunning());
    ShowSections();
    ShowGoods();
    ShowTrade();
    ShowChosen();
    // Comes last, when the sections, goods and buttons of the tab are up to date.
    _lessons->PointTheWay(_tab);
}

void Backpack::ShowSections() {
    std::vector<std::pair<const Section*, DevCardCollection::Stacks>> shown;
    bool hasCards = false;
    const bool canResearch = Has(BACKPACK_UNLOCK_TAB);  // else there is nothing to collect
    // When a lesson has the tab to itself, every card but the wanted one is left out, and so are
    // headings without cards.
    const std::string wanted = _lessons->IsAlone(_tab) ? _lessons->WantedCard() : "";
    for (const Section& section : kSections) {
        if (section.tab != _tab) continue;
        auto cards = _collection->InOrder(section.filter);
        if (!wanted.empty())
            std::erase_if(cards, [&](const CardStack& stack) { return stack.card->id() != wanted; });
        hasCards |= !cards.empty();
        // A rarity keeps its heading even without cards, to show the progress of research, unless
        // a lesson narrows the tab or research is not available.
        if ((section.rarity >= 0 && wanted.empty() && canResearch) || !cards.empty())
            shown.emplace_back(&section, std::move(cards));
    }
    _sections->Show<CardSection>(shown.size(), [&](CardSection& view, size_t i) {
        auto& [section, cards] = shown[i];
        ShowHeader(view, *section, cards.size());
        // Taken before the cards are moved into the callback below: arguments are evaluated in no
        // fixed order, so cards.size() within the call could read an emptied list. The callback
        // owns the cards, as shown ends with this method.
        const size_t count = cards.size();
        view.cards->SetColumns(3);
        view.cards->Show<CardView>(
            count, [this, section = section, cards = std::move(cards)](CardView& card, size_t i) {
                Fill(card, cards[i], section->filter == DevCardFilter::Unlockable);
            });
    });

    // Cards decide here, not headings: a tab with nothing but empty rarities still gets the
    // message. Before the first inventory has come it reads as loading, not as empty.
    if (hasCards || _tab == Goods)
        _face->Hide();
    else if (!_inventory->HasInventory())
        _face->ShowLoading();
    else if (_tab == Games)
        _face->ShowEmpty("dice5", "No dice games", "Quests bring dice games.");
    else
        _face->ShowEmpty("cards", "No cards here yet", "Cards come with quests, games and from the shop.");
}

void Backpack::ShowHeader(CardSection& view, const Section& section, size_t count) {
    std::string header = _texts->Text(section.header), hint;
    const auto progressOf = [&](int rarity) {
        return ProgressOf(rarity, _crafting->ResearchedBuildingCards(),
                          _crafting->UnresearchedBuildingCards(), _crafting->CurrentResearchableCards(),
                          count);
    };
    if (section.rarity >= 0) {
        const DeckProgress progress = progressOf(section.rarity);
        view.Host().SetActive(!progress.isHidden);
        header = _texts->Format(section.header, progress.researched, progress.total);
        // With 3 left and no lower rarity to name, the text is first "Research 3 more  cards to
        // unlock these." and the doubled space is then closed. With 1 left the "s" falls away.
        if (progress.toResearch) {
            const std::string lower =
                progress.areAllOfLower ? "<b>" + _texts->Text(RarityKey(section.rarity - 1)) + "</b>" : "";
            hint = _texts->Format("Research {0} more {1} card{2} to unlock these.", progress.toResearch,
                                  lower, progress.toResearch == 1 ? "" : "s");
            Utils::ReplaceAll(hint, "  ", " ");  // without a name
        }
    } else if (section.filter == DevCardFilter::Unlockable) {
        // This section mixes no rarities in its hint: the first offered card sets the one whose
        // progress is told, and 0 stands in when nothing is offered.
        const auto offered = _crafting->CurrentResearchableCards();
        const int rarity = offered.empty() ? 0 : offered[0]->rarity();  // the lowest stands first
        const DeckProgress progress = progressOf(rarity);
        hint = _texts->Format("{0}: {1} of {2} researched", _texts->Text(RarityKey(rarity)),
                              progress.researched, progress.total);
    } else if (count == 1 && std::string_view(section.header).ends_with('s') && header.ends_with('s')) {
        // One game under "Mini Games" reads "Mini Game". Both the key and its translation must end
        // in "s", so a language with other plurals keeps its word whole.
        header.pop_back();
    }
    // Dice games alone can carry a bonus. Elsewhere it is 1, which hides the label.
    const int bonus =
        section.filter == DevCardFilter::Minigames ? int(_season->CurrentMinigameBonusMultiplier()) : 1;
    view.bonus->Show(bonus > 1);
    view.bonus->SetText(std::to_string(bonus) + "x");
    view.header->SetText(header);
    // Rarities have their numbers in the header already.
    view.count->SetText(section.rarity < 0 ? std::to_string(count) : "");
    view.hint->SetText(hint);
    view.hint->Show(!hint.empty());
}

// With the guide, from anywhere, as long as somebody trades for her.
void Backpack::ShowTrade() {
    // The button fires WendraTradeSignal, so it is offered only while somebody listens for it.
    const bool canTrade = _tab == Goods && IsHeard<WendraTradeSignal>(*this) && Has(WENDRA_TRADE) &&
                          _gameMaster->IsFeatureEnabled("WENDRA_TRADING_FEATURE");
    _tradeButton->Show(canTrade);
    // Refresh comes here often; a hint that runs already is left alone instead of starting over.
    if (!canTrade || !_lessons->IsTradeDue())
        _tradeHint.Stop();
    else if (!_tradeHint.Running())
        _tradeHint = _modules->Click(*_tradeButton);
}

void Backpack::ShowGoods() {
    const bool hasTickets = Has(MAP_VIEW_SETTLEMENTS) &&
                            _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_TICKETING) &&
                            _gameMaster->IsFeatureEnabled(FeatureFlags::FABLED_HARVEST);
    _roads->Host().SetActive(_tab == Goods && !Tutorial::IsRunning() && _gates->IsOpen(Gate::Roads));

    // Stays empty on the other tabs, which also clears the rows. Tickets need the map feature and
    // both switches of the game master.
    std::vector<const Good*> goods;
    for (const Good& good : AllGoods())
        if (_tab == Goods && (hasTickets || !IsTicket(good))) goods.push_back(&good);
    _goods->Show(_tab == Goods);
    _boxesButton->Show(_tab == Goods && CanOpen(*this, kTradeBoxes));
    _boxesButton->SetText(
        _texts->Format("Trade boxes: {0}", _inventory->Held().All<Inventory::TradeBoxProto>().size()));
    // Counted before goods is moved into the callback, for the same reason as with the cards.
    const size_t count = goods.size();
    _goods->Show<GoodsRow>(count, [this, goods = std::move(goods)](GoodsRow& row, size_t i) {
        const Good& good = *goods[i];
        const int amount = Amount(_inventory->Balances(), good.type);
        row.icon->SetIcon(good.icon);
        row.name->SetTextKey(good.name);
        row.use->SetTextKey(good.use);
        row.count->SetText(NumberText(Shown(good, _inventory->Balances())));
        // If kPiecesPerCard were 10, an amount of 23 would leave 3 and fill the bar to 0.3; an
        // exact 20 would hide it.
        const int rest = IsInPieces(good.type) ? amount % kPiecesPerCard : 0;  // of the next card
        row.progress->Show(rest > 0);
        row.progress->SetValue(float(rest) / kPiecesPerCard);
        // A row may have shown other goods before. Without this it would keep their handler, and
        // each refresh would add one more for tickets.
        row.face->Clicked.Clear();
        if (IsTicket(good))
            row.face->Clicked.Add(*this, [this, id = EnumText(good.type)] { Open(kTickets, {id}); });
    });
}

// How full it is: dice games and resources have room of their own.
void Backpack::ShowRoom() {
    // The rooms below stand in the order of Tab. Buildings and Special share the room for cards,
    // which is why that entry appears twice.
    const auto& limits = _inventory->Held().Get<Inventory::PlayerStatsProto>().limits();
    const struct {
        InventoryHeaderAlerts::Kind kind;
        const char* icon;
        int held, most;
        bool isCapped;
    } cards{InventoryHeaderAlerts::Cards, "cards", _inventoryManager->DevCardAffectsLimitCount(),
            limits.dev_card_limit(), _inventoryManager->DevCardCapacityCapped()},
        rooms[] = {cards,
                   {InventoryHeaderAlerts::Games, "dice5", _inventoryManager->MinigameCount(),
                    limits.minigame_card_limit(), _inventoryManager->MiniGameCapacityCapped()},
                   cards,
                   {InventoryHeaderAlerts::Resources, "crate", TotalResourceCards(_inventory->Balances()),
                    limits.resource_limit(), _inventoryManager->ResourceCapacityCapped()}};
    const auto& room = rooms[_tab];
    // Holding more than the limit counts as full too, for instance 52 of 50.
    const bool isFull = room.held >= room.most;
    _room->SetStyle(isFull ? "chip lacks" : "chip");
    _room->SetIcon(room.icon);
    _room->SetText(std::to_string(room.held) + "/" + std::to_string(room.most));
    // The chip tells of this room already, so the alerts in the header skip it.
    _alerts->LeaveOut(room.kind);

    _moreRoomButton->Show(isFull && _gates->IsOpen(Gate::Shop));
    // At the highest capacity the button stays in sight but can't be pressed, and it doesn't pulse
    // either.
    _moreRoomButton->SetInteractable(!room.isCapped);
    // The pulse never ends by itself. It is killed and the scale set back on each pass, or the
    // button would stay at whatever size it had, up to 1.2.
    _pulse.Kill();
    _moreRoomButton->Host().SetLocalScale(glm::vec3(1));
    if (isFull && !room.isCapped)
        _pulse = Scale(_moreRoomButton->Host(), glm::vec3(1.2f), 0.5f)
                     .SetEase(Ease::InOutQuad)
                     .SetLoops(-1, Engine::Loop::Yoyo);
}

void Backpack::ShowTip() {
    const bool isLater =
        _tab == Goods && !_inventoryManager->IsTutorialStepCompleted("STRATEGY_MAP_INTRO_FINISH");
    // No tip while choosing, none beside a lesson that has the tab to itself, and none on the
    // goods until the introduction to the strategy map is finished.
    const WendraTip* tip = _choosing || isLater || _lessons->IsAlone(_tab) ? nullptr : _tips->Find(_tab);
    _tip->SetActive(tip);
    if (tip) _tipText->SetTextKey(tip->text);
}

void Backpack::BuyRoom() {
    // In the order of Tab, like the rooms in ShowRoom; a new tab needs an entry in both.
    static constexpr const char* kItems[] = {Known::ShopItems.RoomForCards, Known::ShopItems.RoomForGames,
                                             Known::ShopItems.RoomForCards,
                                             Known::ShopItems.RoomForResources};
    Open(kIapShopDetail, {kItems[_tab]});
}

void Backpack::Fill(CardView& view, const CardStack& stack, bool isOffered) {
    const CardProto& card = *stack.card;
    view.Show(card);
    const auto chosen = _chosen.find(card.id());
    const int picked = chosen == _chosen.end() ? 0 : chosen->second;
    // Shows what would remain: of 3 held with 1 picked, the card reads 2 held and 1 picked.
    view.SetCount(stack.held - picked);
    view.SetPicked(picked);
    view.SetShining(isOffered);
    if (isOffered) {
        // The lock carries the price in research points. The same goes for a crafted card that is
        // neither held nor researched, while a researched one shows whether the resources for it
        // are there.
        view.SetLocked(int(_crafting->GetResearchRpCostForRarity(card.rarity())));
    } else if (IsCrafted(card) && !stack.held) {
        if (_inventoryManager->IsCardResearched(card.id()))
            view.SetCraftable(card.type() != Card::FABLED_CARD && Has(BACKPACK_CRAFT_TAB) &&
                              !FindMissing(card.cost().resource_bundle(), _inventory->Balances()));
        else
            view.SetLocked(int(_crafting->GetResearchRpCostForRarity(card.rarity())));
    }
    // While choosing, cards that can't be salvaged are dimmed and the restriction is put aside;
    // otherwise the restriction decides, if there is one.
    const bool isOut = _choosing ? !_collection->IsSalvageable(card)
                                 : _restriction && _collection->HasRestriction(card, *_restriction);
    view.frame->SetAlpha(isOut ? 0.4f : 1.f);
    view.frame->SetInteractable(!isOut);
    // A view that has its handlers keeps them. Adding them on each fill would make one tap count
    // several times.
    if (!view.frame->Clicked.Empty()) return;
    // Views are lent to other cards later: they say themselves which one they show.
    view.frame->Clicked.Add(*this, [this, &view] {
        if (const CardProto* card = _cards->GetCardProtoById(view.CardId()))
            _choosing ? Choose(*card) : Look(*card);
    });
    view.frame->Host().Add<LongPressGesture>().LongPressed.Add(*this, [this, &view] {
        const CardProto* card = _cards->GetCardProtoById(view.CardId());
        if (_choosing || !card || Tutorial::IsRunning() || !_collection->IsSalvageable(*card)) return;
        // Has to come before Choose, because it empties the picks and would wipe out the first
        // one.
        SetChoosing(true);
        Choose(*card);
    });
}

void Backpack::Look(const CardProto& card) {
    const auto offered = _collection->Offered();
    const bool isOffered = std::ranges::count(offered, card.id());
    _settings->SetInt(card.id() + ".touched", 1);
    // An offered card opens together with all the others on offer; any other opens alone, on the
    // page for crafted or for held cards.
    if (isOffered)
        Open(kResearchCards, {.CardId = card.id(), .only = offered});
    else
        Open(IsCrafted(card) ? kCraftCards : kHeldCards, {card.id()});
    if (card.id() == Known::Cards.Hometown &&
        !_inventoryManager->IsTutorialStepCompleted("HOMETOWN_PLACEMENT"))
        Fire(PlacementTutorialDue{});
}

void Backpack::SetChoosing(bool choosing, bool confirmed) {
    _choosing = choosing;
    // Emptied on the way in and on the way out, so that each round starts without picks. Salvage
    // must therefore have its copies listed before it comes here.
    _chosen.clear();
    ShowPages(!choosing);
    Fire(InventorySalvageSignal{choosing, confirmed});
    Refresh();
}

void Backpack::ShowPages(bool shown) {
    _backButton->SetInteractable(shown);  // its place in the header stays
    _pages->SetInteractable(shown);
    // The pages must be active before they fade in, while on the way out they are hidden once the
    // fade is done.
    if (shown) _pages->Show();
    // Two fades at once would fight over the alpha. The new one starts from the present value, so
    // turning round halfway makes no jump.
    _pagesFade.Kill();
    _pagesFade = Animate(*this, _pages->Alpha(), shown ? 1.f : 0.f, 0.2f, [this](float alpha) {
        _pages->SetAlpha(alpha);
        _backButton->SetAlpha(alpha);
    });
    if (!shown) _pagesFade.OnComplete([this] { _pages->Hide(); });
}

// One more copy with each tap; after the last none.
void Backpack::Choose(const CardProto& card) {
    if (!_collection->IsSalvageable(card)) return;
    int& picked = _chosen[card.id()];
    // With 2 copies held, taps give 1, 2 and then 0. The added 1 also keeps the divisor above zero
    // when no copy is left. A card back at 0 stays in the map and adds nothing to the sums.
    picked = (picked + 1) % (_collection->CountHeld(card.id()) + 1);
    Refresh();
}

void Backpack::ShowChosen() {
    // Called in both modes, so that the bar also slides away when choosing ends.
    _salvage->Slide(_choosing);
    if (!_choosing) return;
    int count = 0, points = 0;
    for (const auto& [id, picked] : _chosen) {
        const CardProto* card = _cards->GetCardProtoById(id);
        if (!card) continue;
        count += picked;
        // Two copies of a card worth 5 points add 10.
        points += picked * _gameMaster->GetSalvagedCardRp(card->rarity());
    }
    _salvage->points->SetText(count ? _texts->Format("Gives {0} research points", points)
                                    : _texts->Text("Choose cards to turn into research points"));
    _salvage->salvageButton->SetText(count == 1 ? _texts->Text("Salvage a card")
                                                : _texts->Format("Salvage {0} cards", count));
    _salvage->salvageButton->SetInteractable(count > 0 && !_deals->Running());
}

Task<> Backpack::Salvage() {
    std::vector<std::string> uids;
    for (const auto& [id, picked] : _chosen)
        for (std::string& uid : _collection->UidsOf(id, picked)) uids.push_back(std::move(uid));
    // The deal is begun before ShowChosen, which can then see it in _deals->Running() and switch
    // the button off against a second tap.
    Task<BasePlatformApiResponse> done = _cardDeals->Salvage(std::move(uids));
    ShowChosen();
    const BasePlatformApiResponse reply = co_await done;
    // Success ends the choosing and tells listeners that it was confirmed. After a failure the
    // picks stay, so the player can try again.
    if (reply.Success())
        SetChoosing(false, true);
    else
        Refresh();
}

}  // namespace Orvex
