#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

class BasePlatformApiResponse;
class CurrencyApi;
class Deals;
class NPCSpawner;
class SoundManager;
class TotemsController;

// How a trade ended.
enum class TradeResponseType { Error, Success, Rejected, CloseShop, FeatureLocked };

// Cards for other cards, with whoever has some. `offer` is in pieces.
class TradeDeals : public Service {
public:
    struct Outcome {
        TradeResponseType type = TradeResponseType::Error;
        const char* answer = "";  // what the trader says to it
    };
    // With the bank of a settlement; without one, with the guide.
    Task<Outcome> WithBank(std::string settlementId, Resource::ResourceType wanted,
                           Resource::CurrencyProto offer);
    // With somebody on the map, who may refuse. Each trade makes them better friends.
    Task<Outcome> WithPerson(std::string npcId, std::string tradeId, int cards,
                             Resource::CurrencyProto offer);

private:
    // The trader answers, and the player hears it.
    Outcome End(const BasePlatformApiResponse& reply) const;

    Inject<CurrencyApi> _currencies;
    Inject<Deals> _deals;
    Inject<NPCSpawner> _people;
    Inject<SoundManager> _sound;
};

}  // namespace Orvex
