#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class MapLook;
class PlayerAvatarMovementController;
class SoundManager;

// A little machine that hovers over a place where things grow faster. While the place rests it stands there,
// winds itself up and holds the sign that tells how long.
class SpeedyCultivationAutomatonVisuals : public Component {
public:
    // It comes down to the ground, or takes off again.
    void SetCharging(bool charging);
    // Is there at once, without a way.
    void SkipChargingTransition() { _charged = _isCharging; }
    // Over what stands high.
    void UseHigherElevation(bool higher) { _useHigherElevation = higher; }
    // Leaves, later when it is charging, and is gone.
    void Despawn();

    // Where the place's sign hangs, as it is.
    Node& CooldownMarkerAnchor() const { return *_anchor; }

    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Hum(bool hums);

    Inject<MapLook> _look;
    Inject<PlayerAvatarMovementController> _player{Need::Optional};
    Inject<SoundManager> _sound;
    Ref<Node> _wheel, _anchor;
    bool _isCharging = false, _useHigherElevation = false, _isLeaving = false, _hums = false;
    float _charged = 0;  // from 0 in the air to 1 on the ground
};

}  // namespace Orvex
