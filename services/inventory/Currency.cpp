/*
 * Reads and changes the amounts in a CurrencyProto by resource type, so that callers can loop over
 * types instead of naming fields. Amount and AddAmount go through one table of getters and
 * setters, and most of the rest is built on these two. Sums are made in 64 bits and cut to what 32
 * bits hold. Nothing is kept between calls: the caller owns each message that is read or changed.
 */
#include "services/inventory/Currency.h"

#include "engine/text/EnumNames.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/quests/Npc.pb.h"

namespace Orvex {

namespace {

using Resource::CurrencyProto;
using Resource::ResourceType;

// An entry made with {} has null pointers, which must not be called, so a type has to pass
// IsCurrency first.
struct Counter {
    int32_t (CurrencyProto::*Get)() const;
    void (CurrencyProto::*Set)(int32_t);
};

// By resource type. The fields of the message are numbered otherwise.
constexpr Counter kCounters[Resource::ResourceType_ARRAYSIZE] = {
    {},
    {&CurrencyProto::grain, &CurrencyProto::set_grain},
    {&CurrencyProto::lumber, &CurrencyProto::set_lumber},
    {&CurrencyProto::wool, &CurrencyProto::set_wool},
    {&CurrencyProto::brick, &CurrencyProto::set_brick},
    {&CurrencyProto::ore, &CurrencyProto::set_ore},
    {&CurrencyProto::research, &CurrencyProto::set_research},
    {&CurrencyProto::gold, &CurrencyProto::set_gold},
    {&CurrencyProto::road, &CurrencyProto::set_road},
    {&CurrencyProto::pvp, &CurrencyProto::set_pvp},
    {&CurrencyProto::totem, &CurrencyProto::set_totem},
    {&CurrencyProto::explorer, &CurrencyProto::set_explorer},
    {&CurrencyProto::fabled, &CurrencyProto::set_fabled},
    {&CurrencyProto::fabled_timed, &CurrencyProto::set_fabled_timed},
};

// Keeps callers off the empty first entry of kCounters, and off numbers unknown to the enum, which
// would index outside the table.
bool IsCurrency(Resource::ResourceType type) {
    return type != Resource::UNSET_RESOURCE && Resource::ResourceType_IsValid(type);
}

// 2147483647 and 100 more stays 2147483647 instead of wrapping round to a negative amount.
int32_t Counted(int64_t amount) { return int32_t(std::clamp<int64_t>(amount, INT32_MIN, INT32_MAX)); }

}  // namespace

int32_t Amount(const CurrencyProto& currencies, Resource::ResourceType type) {
    return IsCurrency(type) ? (currencies.*kCounters[type].Get)() : 0;
}

int32_t CurrencyValue(const CurrencyProto& currencies, Resource::ResourceType type) {
    if (!IsCurrency(type) || type == Resource::ROAD || type == Resource::PVP)
        throw std::out_of_range("ResourceType: " + EnumText(type) +
                                " is not allowed to be accessed through indexer. Please access the value "
                                "through its Property instead.");
    return Amount(currencies, type);
}

// A negative amount takes away, and nothing stops at zero: 50 with -80 added becomes -30.
// CurrencyApi::Populate relies on that for its differences.
void AddAmount(CurrencyProto& currencies, Resource::ResourceType type, int64_t amount) {
    if (IsCurrency(type)) (currencies.*kCounters[type].Set)(Counted(Amount(currencies, type) + amount));
}

void AddAmounts(CurrencyProto& currencies, const CurrencyProto& amounts, int32_t times) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type)
        AddAmount(currencies, ResourceType(type), int64_t(times) * Amount(amounts, ResourceType(type)));
}

void PopulateBalances(CurrencyProto& balances,
                      const Corvane::Platform::Wallet::GetWalletResponseProto& wallet) {
    for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type) {
        if (type == Resource::PVP) continue;  // points of a season cannot be spent
        // The wallet names its currencies by text, so they are matched with the names of the
        // enum's values.
        const auto told = std::ranges::find(wallet.balances(), EnumName(ResourceType(type)),
                                            [](const auto& balance) { return balance.currency(); });
        // Replaces the amount instead of adding to it, so the same wallet taken over twice changes
        // nothing more.
        if (told != wallet.balances().end()) (balances.*kCounters[type].Set)(told->amount());
    }
}

int32_t ResourceTotal(const CurrencyProto& c) {
    return Counted(int64_t(c.grain()) + c.lumber() + c.wool() + c.brick() + c.ore());
}

int32_t TotalResourceCards(const CurrencyProto& c) {
    int32_t cards = 0;
    // Rounded down for each resource by itself: 150 grain and 150 lumber are 2 cards, although
    // their 300 pieces together would make 3.
    for (int32_t pieces : {c.grain(), c.lumber(), c.wool(), c.brick(), c.ore()}) cards += WholeCards(pieces);
    return cards;
}

int32_t MaxContributionsPossibleForRecipe(const CurrencyProto& balances, const CurrencyProto& recipe) {
    std::optional<int32_t> most;
    for (int type = Resource::GRAIN; type <= Resource::GOLD; ++type) {
        const int32_t price = Amount(recipe, ResourceType(type)), held = Amount(balances, ResourceType(type));
        if (price <= 0) continue;
        const bool inCards = IsInPieces(ResourceType(type));
        const int32_t needed = inCards ? price / kPiecesPerCard : price;
        // With 350 grain held and a price of 200, 3 whole cards over 2 needed pay once. A price of
        // 50 pieces rounds to 0 cards, which must not become a divisor.
        const int32_t times = needed ? (inCards ? WholeCards(held) : held) / needed : 0;
        // The scarcest currency decides: if grain suffices once and gold three times, the result
        // is 1.
        most = std::min(most.value_or(times), times);
    }
    // A recipe that has no price among grain to gold gives 0, not an endless number.
    return most.value_or(0);
}

// The first entry of costs goes before the single cost, and further entries are not looked at. A
// currency that the bundle doesn't name gives 0.
int32_t Price(const Npc::StoreItemProto& item, Resource::ResourceType currency) {
    return Amount((item.costs_size() ? item.costs(0) : item.cost()).resource_bundle(), currency);
}

}  // namespace Orvex
