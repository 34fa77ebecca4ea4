#include "social/TradeStatus.h"

#include "protocol/economy/Trading.pb.h"
#include "runtime/Epoch.h"
#include "services/player/DailyReset.h"

namespace Orvex {

TradeState TradeStateOf(const Trading::OrvexTradingMessageProto& mine,
                        const Trading::OrvexTradingMessageProto& theirs, DateTime now, int startingHour) {
    using enum TradeStatus;
    const auto accepted = [](const auto& trade) {
        return trade.trade_offer().trade_box().status() == Inventory::TradeBoxProto::ACCEPTED;
    };
    const bool iOffer = mine.has_trade_offer(), theyOffer = theirs.has_trade_offer();
    if (!iOffer) return {theyOffer ? Respond : mine.has_loot() || theirs.has_loot() ? Unset : New};
    if (theyOffer && !accepted(theirs) && theirs.version() <= mine.version()) return {Complete};
    if (theyOffer && accepted(mine) && accepted(theirs) && mine.version() == theirs.version() &&
        mine.completed_trades() != theirs.completed_trades())
        return {Complete};
    if (!accepted(mine)) return {Sent};
    if ((!theyOffer || accepted(theirs)) && mine.version() > theirs.version()) return {Sent};
    if (mine.last_send_timestamp() > 0) {
        const DateTime sent = Utils::Epoch::FromEpochTime(mine.last_send_timestamp()).ToLocal();
        const double left = std::chrono::duration<double>(NextDailyReset(sent, startingHour) - now).count();
        if (left > 0) return {Cooldown, left};
    }
    return {theyOffer && theirs.version() > mine.version() ? Respond : New};
}

}  // namespace Orvex
