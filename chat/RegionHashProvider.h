#pragma once

#include "world/hud/HearthlightController.h"

namespace Orvex {

class PlayerApi;
class PlayerInventoryUpdate;
class RegionMapApi;

class RegionHashProvider : public Service, public IRegionHashProvider {
public:
    RegionInfo GetCurrentRegion() override;

private:
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RegionMapApi> _regions;
    // Stays as it was where nothing better is known.
    RegionInfo _info{"1-cross-region-hash", "1-faction-region-hash", "America"};
};

}  // namespace Orvex
