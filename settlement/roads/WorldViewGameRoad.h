#pragma once

#include "engine/core/Node.h"
#include "protocol/Forward.h"
#include "runtime/math/LatLng.h"

namespace Orvex {

class Map;

// A faction's road on the map, straight from one place to another, with a stroke of its colour every 100 m.
class WorldViewGameRoad : public Component {
public:
    struct Data {
        LatLng PoiA, PoiB;
        Faction::FactionColor faction;
    };
    explicit WorldViewGameRoad(const Data& data) : _data(data) {}
    void OnCreate() override;

private:
    const Data _data;
    Inject<Map> _map;
};

}  // namespace Orvex
