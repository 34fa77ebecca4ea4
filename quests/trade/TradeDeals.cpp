/*
 * Sends a trade to the server and turns the reply into an Outcome that the menu can show. Both
 * kinds of trade hand their request to Deals, wait for the reply and pass it through End, which
 * picks the trader's words and the sound. A trade with a person is also recorded with the people
 * service when that person really answered.
 */
#include "quests/trade/TradeDeals.h"

#include "protocol/quests/NpcRpc.pb.h"
#include "quests/QuestSignals.h"
#include "quests/people/NPCSpawner.h"
#include "runtime/data/Pieces.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CurrencyApi.h"
#include "services/inventory/Deals.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

using Type = TradeResponseType;

static constexpr struct {
    std::string_view result;
    TradeDeals::Outcome outcome;
} kOutcomes[] = {
    {"SUCCESS", {Type::Success, "It's a deal!"}},
    {"REJECTED", {Type::Rejected, "No, thank you."}},
    {"SHUTDOWN", {Type::CloseShop, "I'm closing for today. See you!"}},
    {"FEATURE_LOCKED", {Type::FeatureLocked, "This is not open to you yet."}},
};
// Used for a result name that has no row above, so the player still gets an answer.
static constexpr TradeDeals::Outcome kFailed{Type::Error, "That did not work. Please try again."};

TradeDeals::Outcome TradeDeals::End(const BasePlatformApiResponse& reply) const {
    // A successful reply is looked up as SUCCESS whatever name it carries; only failures are told
    // apart by name.
    const std::string_view result = reply.Success() ? "SUCCESS" : reply.ResultName();
    const auto* row =
        std::ranges::find(kOutcomes, result, [](const auto& outcome) { return outcome.result; });
    const Outcome outcome = row == std::end(kOutcomes) ? kFailed : row->outcome;
    if (outcome.type == Type::Success) _sound->PlaySfx("stg_trade_success");
    if (outcome.type == Type::Rejected || outcome.type == Type::CloseShop) _sound->PlaySfx("stg_trade_fail");
    return outcome;
}

Task<TradeDeals::Outcome> TradeDeals::WithBank(std::string settlementId, Resource::ResourceType wanted,
                                               Resource::CurrencyProto offer) {
    const auto* totems = Scope().Find<TotemsController>();
    const bool isTotem = !settlementId.empty() && totems && totems->IsTotemModeActivated();
    // The lambda refers to the parameters, which are taken by value and so live in the coroutine
    // until the reply is in.
    const auto reply = co_await _deals->Make(
        [&] { return _currencies->TradeResourceCards(settlementId, wanted, offer, isTotem); });
    co_return End(reply);
}

Task<TradeDeals::Outcome> TradeDeals::WithPerson(std::string npcId, std::string tradeId, int cards,
                                                 Resource::CurrencyProto offer) {
    const auto nothing = [] {};
    // The wanted cards are counted whole while the offer is already in pieces, so only the count
    // is multiplied.
    const auto reply = co_await _deals->Make(
        [&] { return _currencies->TradeResourceCardsWithNPC(npcId, tradeId, offer, cards * kPiecesPerCard); },
        nothing, RewardsShown::Later);  // the table shows them
    const Outcome outcome = End(reply);
    // A locked feature or a failed call is no answer from the person, so neither is recorded.
    if (outcome.type == Type::Success || outcome.type == Type::Rejected || outcome.type == Type::CloseShop)
        _people->RecordTrade(npcId, outcome.type == Type::Success);
    Fire(TradeAcceptedSignal{true});
    co_return outcome;
}

}  // namespace Orvex
