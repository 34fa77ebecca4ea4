#pragma once

#include "engine/core/Node.h"
#include "runtime/data/Layers.h"
#include "runtime/math/PlacementUtil.h"

namespace Engine {
class Material;
class MeshRenderer;
}  // namespace Engine

namespace Orvex {

class GPSProvider;
class Map;

// Cells below something that the player puts on the map, on a lattice that stays where it is: red where it
// can't stand, or where it would be too far away.
class PlacementGrid : public Component {
public:
    static constexpr int kTaken = 1 << Layers::StreetColliders | 1 << Layers::InvalidPlacementTerrain |
                                  1 << Layers::InvalidPlacementObject | 1 << Layers::ParkPlay;

    // `start` is where the player stands, the radius is that of what is put there.
    PlacementGrid(const glm::vec3& start, float radius) : _startPos(start), _radius(radius) {}

    int testMask = kTaken;

    bool WasAnyCellObstructed() const { return _wasAnyCellObstructed; }
    const glm::vec3& LastUnobstructedTestPosition() const { return _lastUnobstructed; }
    // The nearest free place to the start.
    PlacementUtil::Placement SearchForUnobstructedPosition();
    void SetTestMask(int mask);

    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Cell {
        glm::vec3 offset;
        Ref<MeshRenderer> renderer;
    };
    bool IsObstructed(const glm::vec3& place) const;

    Inject<Physics> _physics;
    Inject<GPSProvider> _gps;
    Inject<Map> _map;
    glm::vec3 _startPos, _lastUnobstructed{0};
    std::optional<glm::vec3> _lastTest;
    float _radius, _size = 1, _range = 0;
    std::vector<Cell> _cells;
    std::shared_ptr<Material> _free, _taken;
    bool _wasAnyCellObstructed = true;  // until it has been looked at
};

}  // namespace Orvex
