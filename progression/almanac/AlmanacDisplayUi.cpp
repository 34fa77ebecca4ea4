/*
 * Fills the almanac's categories with cards and passes taps on to its listeners. A refresh builds
 * sorted entries for each category from the card list and the player's inventory, then fills one
 * view per category and one item per entry. Season mode narrows the entries to cards that may be
 * taken along and marks the chosen ones. Changing a sort order runs the same refresh again.
 */
#include "progression/almanac/AlmanacDisplayUi.h"

#include "app/localization/LocalizationManager.h"
#include "progression/season/SeasonStarters.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Card::CardProto;

static bool IsTownCenter(const CardProto& card) { return card.id() == Known::Cards.TownCenter; }
static bool IsBuilding(const CardProto& card) {
    return !card.building_id().empty() && card.type() != Card::TOWN_HALL_CARD;
}
static bool IsMiniGame(const CardProto& card) { return card.minigame_type() != Card::UNSET_MINIGAME_TYPE; }

struct AlmanacDisplayUi::Category {
    const char* title;
    bool (*holds)(const CardProto&);
};
// The tests are independent, so a card that meets two of them appears under both. The last
// category takes what the other three leave.
const AlmanacDisplayUi::Category AlmanacDisplayUi::kCategories[] = {
    {"Settlement", IsTownCenter},
    {"Buildings", IsBuilding},
    {"Mini Games", IsMiniGame},
    {"Special",
     [](const CardProto& card) { return !IsTownCenter(card) && !IsBuilding(card) && !IsMiniGame(card); }}};

std::vector<AlmanacDisplayUi::Entry> AlmanacDisplayUi::EntriesOf(const Category& category,
                                                                 bool isByRarity) const {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    const auto& held = _inventory->Held();
    std::vector<Entry> entries;
    for (const CardProto& card : _cards->CardList()) {
        if (card.inactive() || !category.holds(card)) continue;
        const bool isCollected = held.Find<Inventory::CatalogCardProto>(card.id());
        if (!_isForSeason || _starters->CanTake(card)) entries.push_back({&card, isCollected});
    }
    std::ranges::stable_sort(entries, {},
                             [&](const Entry& entry) { return texts.Text(TitleOf(*entry.card)); });
    // Being stable, this second sort keeps the order by title among cards of equal rarity.
    if (isByRarity)
        std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return entry.card->rarity(); });
    return entries;
}

void AlmanacDisplayUi::Refresh() {
    _categories->Show<AlmanacCategoryDisplayUi>(
        std::size(kCategories), [&](AlmanacCategoryDisplayUi& view, size_t i) {
            const auto entries = EntriesOf(kCategories[i], view.isByRarity);
            view.Host().SetActive(!entries.empty());
            view.title->SetTextKey(kCategories[i].title);
            const auto found = std::ranges::count(entries, true, &Entry::isCollected);
            // With five entries of which two are collected this reads "2 / 5".
            view.count->SetText(Format("{0} / {1}", found, entries.size()));
            view.count->Show(!_isForSeason);
            view.sortButton->SetTextKey(view.isByRarity ? "Rarity" : "A..Z");
            // A refresh meets the same views again. A second handler would turn the order round
            // twice with one tap, leaving it as it was.
            if (view.sortButton->Clicked.Empty())
                view.sortButton->Clicked.Add(*this, [this, &view] {
                    view.isByRarity = !view.isByRarity;
                    Refresh();
                });
            view.cards->Show<AlmanacCardItemUi>(
                entries.size(), [&](AlmanacCardItemUi& item, size_t at) { Fill(item, entries[at]); });
        });
}

void AlmanacDisplayUi::Fill(AlmanacCardItemUi& item, const Entry& entry) {
    CardView& view = *item.card;
    view.Show(*entry.card);
    if (!entry.isCollected) view.SetUnknown();
    view.SetPicked(_isForSeason && _starters->Chosen().contains(entry.card->id()));
    item.infoButton->Show(_isForSeason);
    // Items are filled anew with other cards, so the old handler has to go first. A card that is
    // not collected gets none. The handler keeps a pointer from the card list, which must
    // therefore stay valid while the item can be tapped.
    const auto tells = [&](Button& button, HandlerList<const CardProto&>& listeners) {
        button.Clicked.Clear();
        if (entry.isCollected)
            button.Clicked.Add(*this, [&listeners, card = entry.card] { listeners.Run(*card); });
    };
    tells(*view.frame, Selected);
    tells(*item.infoButton, Asked);
}

}  // namespace Orvex
