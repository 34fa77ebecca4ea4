#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"
#include "world/objects/MapEntity.h"

namespace Sightframe {
class ARCapabilityChecker;
}

namespace Orvex {

class MapLook;
class MapObjects;
class TreasureMaps;

// Beside a settlement on the map: an X, as long as a map of the player's leads there. A tap begins the hunt
// for those who are near and whose phone can do it.
class TreasureSpawner : public Component {
public:
    explicit TreasureSpawner(MapEntity place);
    void OnCreate() override { _watch = Watch(); }

private:
    Task<> Watch();
    void PutUpSign();
    Task<> Init();

    Inject<MapLook> _look;
    Inject<MapObjects> _objects;
    Inject<TreasureMaps> _maps;
    Inject<Sightframe::ARCapabilityChecker> _phone;
    const std::string _poiId;
    Ref<Node> _sign;
    Task<> _watch, _asking;
};

}  // namespace Orvex
