/*
 * Holds the table of all goods and the arithmetic of prices over it. Amounts are compared as Shown
 * gives them, in whole cards for goods that come in pieces, so what the player reads is also what
 * decides whether he can pay. MissingPieces alone answers in pieces.
 */
#include "economy/Goods.h"

#include "engine/ui/Widgets.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/text/NumberText.h"
#include "services/inventory/Currency.h"

namespace Orvex {

using namespace Resource;

// The order matters: PricedGoods takes the first six, ShowPrice lists the parts in this order, and
// FindMissing names the first that is short.
static constexpr Good kGoods[] = {
    {GRAIN, "grain", "Grain", "Not enough grain", "For farms, mills and markets."},
    {LUMBER, "lumber", "Lumber", "Not enough lumber", "For sawmills, mills and harbours."},
    {WOOL, "wool", "Wool", "Not enough wool", "For markets, schools and inns."},
    {BRICK, "brick", "Brick", "Not enough brick", "For solid walls."},
    {ORE, "ore", "Ore", "Not enough ore", "For towers and town centers."},
    {GOLD, "coin", "Gold", "Not enough gold", "Pays in the shop."},
    {RESEARCH_POINT, "researchPoint", "Research points", "Not enough research points",
     "Opens new building cards."},
    {TOTEM, "totemToken", "Totem tokens", "Not enough totem tokens", "Travel without walking."},
    {EXPLORER, "explorerPoint", "Explorer points", "Not enough explorer points",
     "Buy gardens, tickets, and even a hometown."},
    {FABLED, "eventTicket", "Fabled tickets", "Not enough Fabled tickets", "A seat at a Fabled Harvest."},
    {FABLED_TIMED, "eventTicketTimed", "Day tickets", "Not enough day tickets",
     "A seat, until four in the morning."},
};
std::span<const Good> AllGoods() { return kGoods; }
std::span<const Good> PricedGoods() { return AllGoods().first(6); }
const Good* GoodOf(ResourceType type) {
    const auto* good = std::ranges::find(kGoods, type, &Good::type);
    return good == std::end(kGoods) ? nullptr : good;
}

int Shown(const Good& good, const CurrencyProto& amounts) {
    const int amount = Amount(amounts, good.type);
    // Loose pieces that don't make up a card count for nothing here.
    return IsInPieces(good.type) ? WholeCards(amount) : amount;
}
std::string NumberText(int number) { return Utils::FormatNumber(float(number), 0); }

void ShowPrice(Stack& row, const CurrencyProto& price, const CurrencyProto& owned, int times) {
    std::vector<const Good*> parts;
    // Collected first, because the row has to know how many labels it needs. The pointers stay
    // good, as the table is static.
    for (const Good& good : kGoods)
        if (Shown(good, price)) parts.push_back(&good);
    row.Show<Label>(parts.size(), [&](Label& label, size_t i) {
        // A price of 4 taken 3 times needs 12; with 18 owned the label reads "18/12" and isn't
        // marked as lacking.
        const int needed = Shown(*parts[i], price) * times, has = Shown(*parts[i], owned);
        label.SetStyle(has < needed ? "tally lacks" : "tally");
        label.SetIcon(parts[i]->icon);
        label.SetText(NumberText(has) + "/" + NumberText(needed));
    });
}

const Good* FindMissing(const CurrencyProto& price, const CurrencyProto& owned, int times) {
    // A good that isn't in the price needs 0, so owning none of it is no lack. With nothing owned,
    // this tells whether a price has any part at all.
    const auto* missing = std::ranges::find_if(
        kGoods, [&](const Good& good) { return Shown(good, owned) < Shown(good, price) * times; });
    return missing == std::end(kGoods) ? nullptr : missing;
}
int MissingPieces(int needed, int owned) {
    // If a card were 10 pieces, needing 30 with 25 owned would leave 30 - 20 = 10, since the 5
    // loose ones don't pay.
    return needed < owned ? 0 : needed - WholeCards(owned) * kPiecesPerCard;
}
int CountAffordable(const CurrencyProto& price, const CurrencyProto& owned, int most) {
    // The scarcest part decides: for 2 lumber and 3 brick with 9 and 7 owned and at most 5, it
    // goes from 5 to 4 to 2. Parts that cost nothing are skipped, which also avoids dividing by
    // zero; a free price gives `most`.
    for (const Good& good : kGoods)
        if (const int needed = Shown(good, price)) most = std::min(most, Shown(good, owned) / needed);
    return most;
}

}  // namespace Orvex
