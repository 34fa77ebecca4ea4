/*
 * Works out how an exchange between two friends stands, which boxes to offer first and how rare a
 * box's rewards are. TradeStateOf compares both sides' messages in a chain of checks where the
 * first match wins, so their order matters. SortForFriend relies on IsSameAsTheirs to move boxes
 * that can't go behind others. Nothing is kept between calls: time and starting hour are passed in
 * too.
 */
#include "social/TradeStatus.h"

#include "protocol/economy/Trading.pb.h"
#include "protocol/player/Rarity.pb.h"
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
    // Their open offer is no newer than mine, so both boxes are in: versions 5 for me and 4 or 5
    // for them count as complete.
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

using Inventory::TradeBoxProto;

bool IsSameAsTheirs(const TradeBoxProto& mine, const TradeBoxProto* theirs) {
    // A null box, an accepted one or one whose resource is 0 never matches, and neither does a
    // fabled one of mine.
    return theirs && theirs->status() != TradeBoxProto::ACCEPTED && theirs->resource_type() &&
           mine.resource_type() != Resource::FABLED && mine.resource_type() == theirs->resource_type();
}

void SortForFriend(std::vector<const TradeBoxProto*>& boxes, Resource::ResourceType preferred,
                   const TradeBoxProto* theirs) {
    const auto canGo = [&](const TradeBoxProto* box) { return !IsSameAsTheirs(*box, theirs); };
    int64_t latest = 0;
    for (const TradeBoxProto* box : boxes) latest = std::max(latest, box->acquisition_time());
    const auto newest = std::ranges::find_if(boxes, [&](const TradeBoxProto* box) {
        return box->acquisition_time() == latest && box->resource_type() != preferred && canGo(box);
    });
    // If the latest box is of the preferred resource or can't go, this is 0 and no recent kind is
    // moved up.
    const int recent = newest == boxes.end() ? 0 : (*newest)->resource_type();
    std::ranges::stable_sort(boxes, std::greater(), [&](const TradeBoxProto* box) {
        const int resource = box->resource_type();
        // Compared from left to right, and with greater true comes before false. With preferred 2,
        // recent 4 and no fabled or blocked boxes, resources 1, 2, 4, 5 end up as 2, 4, 5, 1.
        return std::tuple(resource == Resource::FABLED, resource == preferred && canGo(box), canGo(box),
                          resource == recent, resource);
    });
}

Rarity::Rarity RarityOf(const Inventory::RewardsProto& rewards) {
    const auto& cards = rewards.dev_cards();
    // cards[0] is read only inside the predicate, which isn't called for an empty list.
    const bool isMixed =
        std::ranges::any_of(cards, [&](const auto& card) { return card.id() != cards[0].id(); });
    if (isMixed || rewards.currencies().totem() > 0 || rewards.currencies().explorer() > 0)
        return Rarity::EPIC;
    return cards.empty() ? Rarity::COMMON : Rarity::RARE;
}

}  // namespace Orvex
