#pragma once

#include "world/objects/places/Place.h"

namespace Orvex {

class IPlayerApi;
class IPoiDepletedTimer;

// A settlement on the map: of a faction, the player's hometown or a solo one. Its sign tells when its dice may be
// tossed again.
class SettlementPOI : public Place {
public:
    using Place::Place;

    void OnCreate() override;
    void OnDestroy() override;

protected:
    Form GetForm() override;
    bool Rests() override;
    float RestProgress() override;
    void OnEntityUpdated() override;
    bool CanBeTapped() override { return !_opened; }
    void Enter() override { Visit(); }
    void OnAsked(bool opened) override;

private:
    int Faction() const;
    Task<> Visit();
    void Leave();

    Inject<IPlayerApi> _playerApi;
    Inject<IPoiDepletedTimer> _timer;
    int _shownLevel = 0;
    bool _opened = false;
};

}  // namespace Orvex
