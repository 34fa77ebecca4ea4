/*
 * Flies a bird over the map that fetches pickups for the player. Spawn signals put pickups into a
 * queue; on each update the bird either chases the one at the front or keeps near the player. Once
 * it has passed over its target, or the chase has lasted too long, the pickup is collected with
 * ForceTap. Signals are ignored while the component is disabled, so SearchForTargets has to come
 * after ShowScout(true) if it is to bring in what is already there.
 */
#include "world/objects/pickups/PlayerBoostScout.h"

#include "engine/core/Euler.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/camera/RangeIndicatorRenderer.h"
#include "world/effects/FollowMotions.h"
#include "world/looks/MapLook.h"
#include "world/objects/pickups/MapPickup.h"

namespace Orvex {

static constexpr float kHigh = 12;  // it flies above the ground
static constexpr float kSpawnSeconds = 0.6f, kSize = 1.5f;

void PlayerBoostScout::OnCreate() {
    Node& bird = Host().AddChild("Scout");
    _bird = bird.Add<FollowTargetAgent>();
    Node& body = _look->Put(bird, _look->Model(&MapModels::Bird), Use::Now);
    body.SetLocalRotation(FromEuler({0, 180, 0}));  // models look south, nodes north
    for (int side : {0, 1}) {
        _wings[side] = _look->Put(body, _look->Model(&MapModels::Wing), Use::Now);
        // One wing model serves both sides: a negative x scale mirrors it.
        _wings[side]->SetLocalScale({side ? -1.f : 1.f, 1, 1});
    }
    bird.SetActive(false);
    SetEnabled(false);
    On<ShrubSpawned>([this](const ShrubSpawned& signal) { Scout(signal.Shrub); });
    On<ResourceBundleSpawned>([this](const ResourceBundleSpawned& signal) { Scout(signal.ResourceBundle); });
}

void PlayerBoostScout::ShowScout(bool shown) {
    Node& bird = _bird->Host();
    _targets.clear();
    _chaseBegan.reset();
    // A shrink that is still running must end here, or its completion would hide the bird that has
    // just been shown again.
    _growth.Kill();
    if (shown) {
        SetEnabled(true);
        bird.SetActive(true);
        bird.SetPosition(_player->Host().Position() + glm::vec3(6, kHigh, 6));
        bird.SetLocalScale(glm::vec3(0.01f));
        _growth = Scale(bird, glm::vec3(kSize), kSpawnSeconds).SetEase(Ease::OutCubic);
    } else {
        // The component stays enabled until the shrink is over, so the bird keeps flying while it
        // gets smaller.
        _growth =
            Scale(bird, glm::vec3(0.01f), kSpawnSeconds).SetEase(Ease::InCubic).OnComplete([this, &bird] {
                bird.SetActive(false);
                SetEnabled(false);
            });
    }
}

void PlayerBoostScout::SearchForTargets() { Fire(BoostScoutRequestTargetLocations{}); }
void PlayerBoostScout::SetRangeBoosted(bool on) { _ring->SetIsBoosted(on); }

// SearchForTargets makes pickups announce themselves again, so one that is queued already is
// recognized by its address and not added twice.
void PlayerBoostScout::Scout(MapPickup& target) {
    if (Enabled() && !std::ranges::count(_targets, &target, &Ref<MapPickup>::Get))
        _targets.emplace_back(target);
}

// Pickups that vanished while they were queued are dropped first, and the chase clock with them,
// so that the next one gets its full time.
void PlayerBoostScout::OnUpdate() {
    while (!_targets.empty() && !_targets.front()) _targets.pop_front(), _chaseBegan.reset();
    if (!_targets.empty()) return Chase();
    constexpr float kFar = 25;  // it has to catch up
    const glm::vec3 player = _player->Host().Position() + glm::vec3(0, kHigh, 0);
    const bool isFar = glm::distance(_bird->Host().Position(), player) > kFar;
    isFar ? FlyTo(player, 40, 12) : FlyTo(player, 14, 4);
}

void PlayerBoostScout::FlyTo(const glm::vec3& place, float speed, float turning) {
    _bird->Target = place;
    _bird->FollowSpeed = speed;
    _bird->TurningSpeed = turning;
    // The phase wraps at a full turn, where the sine repeats, so the wings don't jump. Chasing at
    // 45 or catching up at 40 gives about three beats a second, following at 14 fewer than two.
    _beat = std::fmod(_beat + Loop().clock.delta * (speed > 20 ? 20 : 11), glm::two_pi<float>());
    const float angle = std::sin(_beat) * 35;
    for (int side : {0, 1}) _wings[side]->SetLocalRotation(FromEuler({0, 0, side ? -angle : angle}));
}

// Beyond the target, seen from the player, so that it passes right over it.
void PlayerBoostScout::Chase() {
    constexpr float kOvershoot = 6, kMostSeconds = 3;
    const double now = Loop().clock.gameTime;
    if (!_chaseBegan) _chaseBegan = now;
    MapPickup& target = *_targets.front();
    const glm::vec3 place = target.Host().Position(), way = place - _player->Host().Position();
    // A pickup 8 units from the player gets an aim 14 units away in the same direction. One right
    // at the player has no direction to normalize, so its own place is the aim.
    glm::vec3 aim = place + (glm::length(way) > 0.01f ? glm::normalize(way) : glm::vec3(0)) * kOvershoot;
    aim.y = std::max(aim.y, kHigh / 2);
    FlyTo(aim, 45, 14);
    // The time limit keeps a target that the bird never lines up with from blocking the queue.
    if (!IsReached(aim) && now - *_chaseBegan < kMostSeconds) return;
    // The reference is to the pickup itself and not to the queue's entry, so it outlives the pop.
    _targets.pop_front();
    _chaseBegan.reset();
    target.ForceTap();
    Scope().Get<PlayerBoostEffectsController>().ReportScouted();
}

// Seen from the player, the bird must be within 3 degrees of the aim and farther out than it.
// Comparing the dot product with the cosine times both lengths avoids a division, and a zero
// length counts as not reached.
bool PlayerBoostScout::IsReached(const glm::vec3& aim) const {
    const glm::vec3 player = _player->Host().Position(), toBird = _bird->Host().Position() - player,
                    toAim = aim - player;
    const float lengths = glm::length(toBird) * glm::length(toAim);
    const float kNarrow = std::cos(glm::radians(3.f));
    return lengths > 0 && glm::dot(toBird, toAim) > kNarrow * lengths &&
           glm::length(toBird) > glm::length(toAim);
}

}  // namespace Orvex
