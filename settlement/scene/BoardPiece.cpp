/*
 * Moves a board node between its place and being away. Rest stores that place, and Drop, Lift and
 * the way back from a lift are measured from it, so Rest has to come first. Position and size have
 * a tween each, which lets a piece fall and grow at once; a new tween replaces the last one of its
 * kind.
 */
#include "settlement/scene/BoardPiece.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"

namespace Orvex {

void BoardPiece::Rest(const glm::vec3& at, float turn) {
    _at = at;
    Host().SetLocalPosition(at);
    Host().SetLocalRotation(FromEuler({0, turn, 0}));
}

void BoardPiece::Grow(float seconds, float delay) {
    Host().SetLocalScale(glm::vec3(0));
    _grow.Kill();
    _grow = Scale(Host(), glm::vec3(1), seconds).SetEase(Ease::OutBack).SetDelay(delay);
}
void BoardPiece::Drop(float seconds, Ease ease) {
    Host().SetLocalPosition(_at + glm::vec3(0, kDropHeight, 0));
    _move.Kill();
    _move = MoveLocal(Host(), _at, seconds).SetEase(ease);
}
Task<> BoardPiece::Leave(float seconds) {
    _move.Kill();
    _grow.Kill();
    Host().SetName("");  // nobody finds it any more
    co_await Scale(Host(), glm::vec3(0), seconds).SetEase(Ease::InCubic);
    Host().Destroy();
}
// The target is worked out from the resting place and not from where the node is now, so lifting
// twice adds nothing and lowering ends exactly at rest.
void BoardPiece::Lift(bool isLifted) {
    _move.Kill();
    _move =
        MoveLocal(Host(), _at + glm::vec3(0, isLifted ? kLiftHeight : 0, 0), 0.35f).SetEase(Ease::OutCubic);
}

Task<> BoardPiece::PlayTokenHarvestSequence(Inventory::RewardsProto rewards, float delay) {
    // The flag is set before the first wait, so a second call during the delay is turned away too.
    if (std::exchange(_isHarvested, true)) {
        Log::Warning("PlayTokenHarvestSequence() called when sequence is already in progress.");
        co_return;
    }
    if (delay > 0) co_await Seconds(delay);
    auto& tokens = Host().GetOrAdd<CollectibleTokenVisuals>();
    tokens.Ground = Host().Position().y;
    auto& cards = Host().GetOrAdd<CollectibleCardVisuals>();
    Fire(RewardsCollectedSignal{.Rewards = rewards,
                                .Mode = RewardsCollectedSignal::WorldSpace,
                                .TokenVisuals = &tokens,
                                .CardVisuals = &cards});
    // The flag falls only when tokens and cards have both finished.
    co_await Until([&] { return !tokens.IsRunning() && !cards.IsRunning(); });
    _isHarvested = false;
}

}  // namespace Orvex
