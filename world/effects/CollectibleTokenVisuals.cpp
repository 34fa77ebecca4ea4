/*
 * Turns reward amounts into bursts of token models that fly to the bag. Amounts are first reduced
 * to a number worth showing, then split into waves, and one flight is started for each kind. All
 * flights share one FlightOrders object, through which Collect, ForceCollect and
 * CompletePrematurely steer them while they are under way. Only one spawn runs at a time.
 */
#include "world/effects/CollectibleTokenVisuals.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

namespace {

constexpr int kSoftMostInWave = 10;

// Ten are shown as ten, a thousand as about thirty.
int ShownOf(int amount) {
    if (amount <= 10) return std::max(amount, 0);
    // Meets the linear part at ten without a jump. A hundred become 20, and even the largest int
    // gives only 93.
    return int(std::lround(10 * std::log10(float(amount))));
}

}  // namespace

// Rounds down to full waves, so 34 tokens at ten a wave become three waves and 30 tokens. Above 25
// waves the waves grow instead: 300 become 25 of 12, while 1000 would need 40 in each and are cut
// to 15, 375 in all. The soft limit must be above zero, as it divides.
TokenWaves TokenWaves::Of(int tokens, int softMostInWave, std::string_view name) {
    if (tokens <= softMostInWave) return {tokens, tokens};
    int waves = tokens / softMostInWave, inWave = softMostInWave;
    if (waves > kMostWaves) {
        waves = kMostWaves;
        inWave = tokens / kMostWaves;
    }
    if (inWave > kMostInWave) {
        inWave = kMostInWave;
        Log::Warning(Format("Too many tokens requested of {0}. {1} reduced to {2}", name, tokens,
                            kMostWaves * kMostInWave));
    }
    return {waves * inWave, inWave};
}

void CollectibleTokenVisuals::OnCreate() {
    if (!Stage) Stage = _worldStage.Get();
}

Task<> CollectibleTokenVisuals::SpawnTokens(const Inventory::RewardsProto& rewards) {
    const Resource::CurrencyProto& won = rewards.currencies();
    // With the feature off the count becomes 0, and a kind with nothing to show gets no flight.
    const bool hasExplorer = _gameMaster->IsFeatureEnabled(FeatureFlags::EXPLORER_POINTS);
    return SpawnTokens({{Token::Brick, won.brick()},
                        {Token::Wool, won.wool()},
                        {Token::Lumber, won.lumber()},
                        {Token::Grain, won.grain()},
                        {Token::Ore, won.ore()},
                        {Token::Xp, rewards.xp()},
                        {Token::Gold, won.gold()},
                        {Token::Research, won.research()},
                        {Token::Totem, won.totem()},
                        {Token::Explorer, hasExplorer ? won.explorer() : 0}});
}

Task<> CollectibleTokenVisuals::SpawnTokens(Counts counts) {
    if (_running) {
        Log::Error("SpawnCollectibles is already running.");
        co_return;
    }
    int total = 0;
    // Overwrites each amount with its shown number, so the shares below compare what is seen and a
    // huge amount of gold does not crowd out the rest.
    for (auto& [token, count] : counts) total += count = ShownOf(count);
    if (total == 0) co_return;

    _running = true;
    _orders = std::make_shared<FlightOrders>();
    // When a collection call is required, the tokens lie until Release sets this.
    _orders->mayLeave = !RequireCollectionCall;
    std::vector<Task<>> flights;
    for (const auto& [token, count] : counts) {
        if (count < 1) continue;
        const TokenWaves waves = TokenWaves::Of(count, kSoftMostInWave, EnumName(token));
        Flight tokens{.mesh = ModelOf(token), .from = Host().Position(), .count = waves.count};
        tokens.inWave = waves.inWave;
        // Splits the soft limit by share: 30 of 60 tokens may have 110 at once. The extra ten
        // leave room for a kind with a tiny share, so the sum can exceed the limit.
        tokens.mostAtOnce = int(std::lround(float(count) / float(total) * kSoftParticleLimit)) + 10;
        tokens.apart = 0.03f, tokens.size = 1.1f, tokens.ground = Ground;
        tokens.speed = 24, tokens.lies = 1.5f, tokens.seconds = 0.6f;
        tokens.to = CollectionTarget.value_or(Stage->bag);
        tokens.orders = _orders;
        // Tokens can arrive after this component is gone, so it is held by a Ref that is tested
        // first. The bag signal needs only the stage and is fired either way.
        tokens.arrived = [&stage = *Stage, self = Ref<CollectibleTokenVisuals>(this)] {
            stage.Fire(UIBagItemCollectedSignal{false});
            if (self && self->OnParticleComplete) self->OnParticleComplete();
        };
        if (token == Token::Xp && _inventoryManager->IsBoostActive(Modifier::DOUBLE_XP))
            tokens.doubled = [&stage = *Stage] {
                stage.Fire(BoostActivitySignal{Modifier::DOUBLE_XP, 4, 1});
            };
        flights.push_back(Stage->Fly(std::move(tokens)));
    }
    // The flights already run side by side; this waits for the slowest before another spawn is
    // allowed.
    for (Task<>& flight : flights) co_await flight;
    _running = false;
}

// A call without the flag is logged but still releases the tokens.
void CollectibleTokenVisuals::Collect() {
    if (!RequireCollectionCall)
        Log::Error(
            "CollectibleTokenVisuals.Collect called without _requireCollectionCall being set to true.");
    Release(false);
}
void CollectibleTokenVisuals::ForceCollect() { Release(true); }
void CollectibleTokenVisuals::Release(bool now) {
    if (!_running) return Log::Warning("Emitters are null. Has the effect fired?");
    _orders->mayLeave = true;
    // Adds to the flag instead of setting it, so a later Collect does not take back a
    // ForceCollect.
    _orders->leaveNow |= now;
}

void CollectibleTokenVisuals::CompletePrematurely() {
    // Tests the orders and not _running, so it can be called before the first spawn, as OnDestroy
    // may do.
    if (_orders) _orders->mayLeave = _orders->leaveNow = _orders->noMore = true;
}

}  // namespace Orvex
