#pragma once

#include "settlement/SettlementSignals.h"
#include "world/objects/places/Place.h"

namespace Orvex {

class PlayerInventoryUpdate;
class SettlementPoiParticleSystem;
struct IPoiDepletedTimer;

// Switches the taps on a settlement of the map off and on, for tutorials.
struct SetTapEnabled {
    std::string SettlementId;
    bool Enabled;
};
struct SettlementEnterStarted {
    bool Solo = false;
};
// The player has gone far away from the settlement that is open.
struct SettlementOutOfRange {};

// A settlement on the map, of whatever kind. Its sign and its dice tell when those may be thrown again; the
// player may enter it at any time.
class SettlementMarker : public Place {
public:
    using Place::Place;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    virtual ScreenId<Orvex::MapEntity> Screen() const = 0;
    // By the level of the town hall: what stands there may be that high.
    virtual int Level() const { return 1; }
    virtual bool IsLocalRegion() const { return true; }  // the region in which the player lives
    virtual void OnVisit(bool /*begins*/) {}

    bool Rests() override;
    float RestProgress() override;
    void OnShown() override;
    bool CanBeTapped() override { return !_opened && _canBeTapped; }
    void Enter() override { Visit(); }
    bool AsksTotem() override;
    void OnAsked(bool opened) override;
    SettlementPoiParticleSystem& Dice() const { return *_dice; }
    // Ends when the player is back on the map.
    Task<> Visit();

private:
    void Leave();
    void WatchPlayer();

    Inject<IPoiDepletedTimer> _timer;
    Ref<SettlementPoiParticleSystem> _dice;
    float _yaw = 0;
    bool _opened = false, _canBeTapped = true, _wayOutOfRange = false;
};

}  // namespace Orvex
