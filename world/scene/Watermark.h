#pragma once

#include "engine/ui/Widgets.h"

namespace Corvane::Platform::Maps {
class MapTiles;
}
namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class Map;
class PlayerApi;

// In small print on the map: where the player is, and whose data it shows.
class Watermark : public Component {
public:
    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;

private:
    Slot<Element> _print{this, "print"};
    Slot<Label> _position{this, "position"}, _phone{this, "phone"}, _copyright{this, "copyright"};
    Inject<Corvane::Platform::Maps::MapTiles> _tiles;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _device;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Map> _map;
    Inject<PlayerApi> _playerApi;
    double _nextPosition = 0;
};

}  // namespace Orvex
