#pragma once

#include "world/effects/LevelUpBannerController.h"

namespace Orvex {

class IPlayerApi;
class MapMoments;
class PlayerInventoryUpdate;
class SoundManager;

// Celebrates the player's new level, as soon as nothing else is on the map.
class LevelUpNotice : public Component {
public:
    void OnCreate() override;

private:
    int Level() const;
    Task<> Celebrate();

    Slot<LevelUpBannerController> _banner{this, "banner"};
    Inject<IPlayerApi> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<MapMoments> _moments;
    Inject<SoundManager> _sound;
    int _level = 0;
};

}  // namespace Orvex
