#pragma once

#include <deque>

#include "economy/boosts/PlayerBoostEffectsController.h"
#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

namespace Orvex {

class FollowTargetAgent;
class MapLook;
class MapPickup;
class PlayerAvatarMovementController;
class RangeIndicatorRenderer;

// A boost's bird. It circles around the player, flies out to what comes up nearby, and brings it.
class PlayerBoostScout : public Component, public IBoostEffects {
public:
    void ShowScout(bool shown) override;
    void SearchForTargets() override;
    void SetRangeBoosted(bool on) override;
    void SetParkHarvester(bool) override {}  // tiles ask for the boost themselves

    void OnCreate() override;
    void OnUpdate() override;

private:
    void Scout(MapPickup& target);
    void Chase();
    // The faster, the faster its wings beat.
    void FlyTo(const glm::vec3& place, float speed, float turning);
    bool IsReached(const glm::vec3& aim) const;

    Inject<MapLook> _look;
    Inject<PlayerAvatarMovementController> _player;
    Inject<RangeIndicatorRenderer> _ring;
    Ref<FollowTargetAgent> _bird;
    Ref<Node> _wings[2];
    Tween _growth;
    std::deque<Ref<MapPickup>> _targets;
    std::optional<double> _chaseBegan;
    float _beat = 0;
};

}  // namespace Orvex
