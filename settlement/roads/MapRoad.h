#pragma once

#include "engine/core/Node.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class Map;

// A faction's road between two settlements, drawn on the map in its colour.
class MapRoad : public Component {
public:
    explicit MapRoad(MapEntity entity) : _entity(std::move(entity)) {}
    void OnCreate() override;

private:
    const MapEntity _entity;
    Inject<Map> _map;
};

}  // namespace Orvex
