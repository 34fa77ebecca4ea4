#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class BoardKit;
class IPlayerApi;
class ModelStudio;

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
    Inject<BoardKit> _kit;
    Inject<IPlayerApi> _playerApi;
    std::unique_ptr<ModelStudio> _studio;
    float _yaw = 0;
    bool _isDrawn = false;
};

}  // namespace Orvex
