/*
 * Holds the parts of a deal that don't depend on the type of its call. Before the call
 * KnowHoldings takes a picture of what is owned; afterwards ReadHoldings fetches it anew, and
 * Settle compares the two if the answer was lost. _running admits one deal at a time, while
 * _changes counts the calls whose outcome the inventory doesn't show yet.
 */
#include "services/inventory/Deals.h"

#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/RpcSignals.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

// The pointer is null, yet its deleter still runs when the last copy goes, and that ends the deal.
// It tests as false even while held, and Deals must outlive it.
std::shared_ptr<void> Deals::Open() {
    _running = true;
    return {nullptr, [this](void*) { _running = false; }};
}
// A count and not a flag, because changes overlap: Carry holds one while its Follow holds another.
std::shared_ptr<void> Deals::Change() {
    ++_changes;
    return {nullptr, [this](void*) { --_changes; }};
}

// No longer than a call waits.
Task<Belongings> Deals::KnowHoldings() {
    const double end = Loop().clock.realTime + RpcManager::DefaultTimeoutMs / 1000.;
    // Whoever keeps a Change of their own while waiting here waits until the time is up, so Begin
    // asks first and Carry calls Change afterwards.
    const auto isKnown = [this] { return _changes == 0 && !_inventory->IsReading(); };
    while (!isKnown() && Loop().clock.realTime < end) co_await NextFrame();
    co_return Belongings(*_inventory, *_arrived, isKnown());
}

bool Deals::Settle(const BasePlatformApiResponse& call, const Belongings& before, Proof proof) {
    const Inventory::RewardsProto gained = before.Gained();
    // Since an old picture something else may have come. Something else may have been paid, too, but better
    // believe that than have it paid twice.
    const bool isGift = proof == Proof::Gain && before.IsCurrent && gained.has_rewards();
    if (!before.HavePaid() && !isGift) return false;
    Message* reply = call.CountAsSuccess();
    // The type of the reply differs from call to call, so the field is looked up by name. A reply
    // without a fitting one still counts as a success, but carries no rewards.
    const auto* field = reply ? reply->GetDescriptor()->FindFieldByName("rewards") : nullptr;
    if (field && field->message_type() == gained.GetDescriptor() && gained.has_rewards())
        reply->GetReflection()->MutableMessage(reply, field)->CopyFrom(gained);
    return true;
}

void Deals::TellIfLost(const BasePlatformApiResponse& reply) {
    if (reply.TimedOut() && !reply.Success())  // whoever got a refusal knows
        Fire(ServerErrorSignal{
            .Response = reply,
            .MessageOverride = "That didn't get through. Nothing is lost: please try again."});
}

// In real time: the game's may stand still while somebody takes their reward.
Task<> Deals::ReadHoldings() {
    bool isRead = co_await _inventory->RequestInventoryAndPoiCollection();
    // Tries without limit. Follow keeps its change meanwhile, so another KnowHoldings may run to
    // its time limit.
    while (!isRead) {
        co_await RealSeconds(2);
        isRead = co_await _inventory->RequestInventoryAndPoiCollection();
    }
}

Task<> Deals::EndOf(const Task<>& celebration) {
    // In seconds. A celebration that hangs would otherwise keep the deal open and block the next
    // one.
    constexpr double kLongest = 5;
    const double end = Loop().clock.realTime + kLongest;
    while (celebration.Running() && Loop().clock.realTime < end) co_await NextFrame();
}

void Deals::HandOut(const Inventory::RewardsProto& rewards, RewardsShown shown) {
    if (shown == RewardsShown::OverMap && rewards.vp() < 1)
        Fire(PlayerRewardsCollected{rewards});
    else if (shown != RewardsShown::Later)
        Fire(RewardsCollectedSignal{rewards, RewardsCollectedSignal::ScreenSpace});
}

}  // namespace Orvex
