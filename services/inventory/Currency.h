#pragma once

#include <cstdint>

#include "protocol/Forward.h"
#include "runtime/data/Pieces.h"

namespace Orvex {

// How much of one kind; 0 for what is no currency.
int32_t Amount(const Resource::CurrencyProto& currencies, Resource::ResourceType type);
// The same, but raises std::out_of_range for roads, duel points and what is no currency.
int32_t CurrencyValue(const Resource::CurrencyProto& currencies, Resource::ResourceType type);
// Ends at the most that a currency can count.
void AddAmount(Resource::CurrencyProto& currencies, Resource::ResourceType type, int64_t amount);
// Every kind, so many times; -1 takes them away.
void AddAmounts(Resource::CurrencyProto& currencies, const Resource::CurrencyProto& amounts,
                int32_t times = 1);
// Pieces of the five resources together, and their whole cards.
int32_t ResourceTotal(const Resource::CurrencyProto& currencies);
int32_t TotalResourceCards(const Resource::CurrencyProto& currencies);

// Takes over what the wallet tells; a kind that it leaves out stays as it was.
void PopulateBalances(Resource::CurrencyProto& balances,
                      const Corvane::Platform::Wallet::GetWalletResponseProto& wallet);

// How many times the balances can pay a card's recipe. It takes whole cards of each resource, so that one of
// less than a card cannot be paid.
int32_t MaxContributionsPossibleForRecipe(const Resource::CurrencyProto& balances,
                                          const Resource::CurrencyProto& recipe);

// What an item of the store costs in one currency.
int32_t Price(const Npc::StoreItemProto& item, Resource::ResourceType currency);

}  // namespace Orvex
