#pragma once

#include "engine/ui/Widgets.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

class BoardKit;
class IPlayerApi;

// A building in the colours of the player's faction that slowly turns inside a picture, as long as that
// shows.
class BuildingPreviewer : public Picture {
public:
    BuildingPreviewer();
    ~BuildingPreviewer() override;

    // One that has no model of its own looks like a house.
    void LoadBuilding(const std::string& buildingId, int level = 1);
    float Yaw() const { return _yaw; }

    void OnLateUpdate() override;

private:
    struct Studio;

    Inject<BoardKit> _kit;
    Inject<BuildingMappings> _looks;
    Inject<IPlayerApi> _player;
    std::unique_ptr<Studio> _studio;
    float _yaw = 0;
};

}  // namespace Orvex
