/*
 * Fills in the game calls for sending and opening boxes and for setting the wished resource, and
 * maps a stored wish to one that can be shown. No state is kept here; each call returns its
 * response to the caller.
 */
#include "services/social/TradeboxApi.h"

#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/data/Pieces.h"

namespace Orvex {

ResponseTo<Method::SEND_TRADE> TradeboxApi::SendTrade(const std::string& receivingPlayerId,
                                                      const std::string& tradeboxId) {
    return Call<Method::SEND_TRADE>(
        [&](auto& request) {
            request.set_receiver_id(receivingPlayerId);
            request.set_tradebox_uid(tradeboxId);
        },
        {.IgnoreErrorMessage = kAnyRefusal});  // the screen tells
}

ResponseTo<Method::OPEN_TRADE> TradeboxApi::OpenTrade(const std::string& sendingPlayerId,
                                                      const std::string& tradeboxId) {
    // No parameters are given, so unlike SendTrade this call doesn't ask for refusals to be
    // ignored.
    return Call<Method::OPEN_TRADE>([&](auto& request) {
        request.set_sender_id(sendingPlayerId);
        request.set_tradebox_uid(tradeboxId);
    });
}

ResponseTo<Method::SET_PREFERRED_RESOURCE> TradeboxApi::SetPreferredResource(
    Resource::ResourceType resource) {
    return Call<Method::SET_PREFERRED_RESOURCE>([&](auto& request) { request.set_resource(resource); });
}

Resource::ResourceType TradeboxApi::WishOf(Resource::ResourceType chosen) {
    // What IsInPieces doesn't accept falls back to lumber, so callers needn't handle an unknown
    // value.
    return IsInPieces(chosen) ? chosen : Resource::LUMBER;
}

}  // namespace Orvex
