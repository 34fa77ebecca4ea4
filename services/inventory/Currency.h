#pragma once

#include <cstdint>

namespace Corvane::Platform::Wallet {
class GetWalletResponseProto;
}
namespace Orvex::Npc {
class StoreItemProto;
}
namespace Orvex::Resource {
class CurrencyProto;
enum ResourceType : int;
}  // namespace Orvex::Resource

namespace Orvex {

// Grain, lumber, wool, brick and ore are counted in pieces, everything else in whole units.
constexpr int32_t kPiecesPerCard = 100;
// Rounded down, also below zero. The pieces left over are what `%` gives.
constexpr int32_t WholeCards(int32_t pieces) {
    return pieces / kPiecesPerCard - (pieces % kPiecesPerCard < 0);
}

// How much of one kind; 0 for what is no currency.
int32_t Amount(const Resource::CurrencyProto& currencies, Resource::ResourceType type);
void AddAmount(Resource::CurrencyProto& currencies, Resource::ResourceType type, int32_t amount);
// Pieces of the five resources together.
int32_t ResourceTotal(const Resource::CurrencyProto& currencies);

// As the wallet tells them.
Resource::CurrencyProto BalancesOf(const Corvane::Platform::Wallet::GetWalletResponseProto& wallet);

// What an item of the store costs in one currency.
int32_t Price(const Npc::StoreItemProto& item, Resource::ResourceType currency);

}  // namespace Orvex
