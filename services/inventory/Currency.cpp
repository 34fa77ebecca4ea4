#include "services/inventory/Currency.h"

#include "protocol/platform/Wallet.pb.h"
#include "protocol/quests/Npc.pb.h"

namespace Orvex {

namespace {

using Resource::CurrencyProto;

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

bool IsCurrency(Resource::ResourceType type) {
    return type != Resource::UNSET_RESOURCE && Resource::ResourceType_IsValid(type);
}

}  // namespace

int32_t Amount(const CurrencyProto& currencies, Resource::ResourceType type) {
    return IsCurrency(type) ? (currencies.*kCounters[type].Get)() : 0;
}

void AddAmount(CurrencyProto& currencies, Resource::ResourceType type, int32_t amount) {
    if (IsCurrency(type))
        (currencies.*kCounters[type].Set)(int32_t(int64_t(Amount(currencies, type)) + amount));
}

CurrencyProto BalancesOf(const Corvane::Platform::Wallet::GetWalletResponseProto& wallet) {
    CurrencyProto balances;
    Resource::ResourceType type;
    for (const auto& balance : wallet.balances())
        if (Resource::ResourceType_Parse(balance.currency(), &type)) AddAmount(balances, type, balance.amount());
    return balances;
}

int32_t ResourceTotal(const CurrencyProto& c) {
    return int32_t(int64_t(c.grain()) + c.lumber() + c.wool() + c.brick() + c.ore());
}

int32_t Price(const Npc::StoreItemProto& item, Resource::ResourceType currency) {
    return Amount((item.costs_size() ? item.costs(0) : item.cost()).resource_bundle(), currency);
}

}  // namespace Orvex
