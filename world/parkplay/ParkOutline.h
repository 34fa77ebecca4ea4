#pragma once

#include "engine/core/Node.h"
#include "runtime/math/H3.h"

namespace Orvex {

class Map;

// Draws where the cells of a park lie, its border with a flag on each corner, and the box around it: to see
// what the server has said. `loop.FindAll<ParkPlayRegion>()[0]->ShowOutline(true)`
class ParkOutline : public Component {
public:
    explicit ParkOutline(std::vector<H3Index> cells) : _cells(std::move(cells)) {}
    void OnCreate() override;

private:
    const std::vector<H3Index> _cells;
    Inject<Map> _map;
};

}  // namespace Orvex
