/*
 * Shows whether something could stand where the player drags it, by casting rays down through a
 * disc of cells that snap to a lattice fixed in the world. OnCreate lays out the cells and works
 * out their size and the range, so the search for a free place gives a sensible result only after
 * it. OnUpdate tests the cells again when the snapped middle changes, and keeps the outcome and
 * the last free middle for others to read.
 */
#include "world/objects/placing/PlacementGrid.h"

#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/Map.h"
#include "world/scene/TileLook.h"

namespace Orvex {

static std::shared_ptr<Material> Glass(uint32_t color, float opacity) {
    auto material = Material::Unlit(Color(glm::vec3(Rgb(color)), opacity));
    material->order = TileLook::kOnTop;
    return material;
}

void PlacementGrid::OnCreate() {
    constexpr int kResolution = 6;  // cells from one side to the other
    // A radius of 6 gives cells of 2, with offsets from -6 to 6 on both axes. Corners such as (6,
    // 0, 6) lie 8.5 away and are dropped, which leaves a disc.
    _size = 2 * _radius / kResolution;
    _range = _map->MetersToSceneUnits(_gps->PlacementRange());
    _lastUnobstructed = _startPos;
    _free = Glass(0xFFFFFF, 0.55f), _taken = Glass(0xE0554B, 0.75f);
    const auto tile = std::make_shared<Mesh>(Shapes::Plane(glm::vec2(_size * 0.9f)));
    for (int x = -kResolution / 2; x <= kResolution / 2; ++x)
        for (int z = -kResolution / 2; z <= kResolution / 2; ++z) {
            const glm::vec3 offset = glm::vec3(x, 0, z) * _size;
            if (glm::length(offset) > _radius) continue;
            auto& cell = Host().Create<MeshRenderer>();
            cell.mesh = tile;
            cell.castsShadow = cell.solid = false;
            _cells.push_back({offset, cell});
        }
}

PlacementUtil::Placement PlacementGrid::SearchForUnobstructedPosition() {
    // The search takes the range squared, while IsObstructed compares the plain distance.
    return PlacementUtil::SearchForUnobstructedPosition(*_physics, _startPos, _radius, _size, _range * _range,
                                                        testMask, true, 1);
}

void PlacementGrid::SetTestMask(int mask) {
    testMask = mask;
    // Without a last test the next OnUpdate looks again even if nothing has moved. Until then the
    // place counts as taken.
    _lastTest.reset();
    _wasAnyCellObstructed = true;
}

bool PlacementGrid::IsObstructed(const glm::vec3& place) const {
    constexpr float kHigh = 100;
    // Height is left out of the distance. The ray starts at 100 and is 110 long, so it reaches
    // down to -10.
    return glm::distance(glm::vec2(place.x, place.z), glm::vec2(_startPos.x, _startPos.z)) > _range ||
           _physics->Raycast({place.x, kHigh, place.z}, {0, -1, 0}, kHigh + 10, testMask);
}

void PlacementGrid::OnUpdate() {
    // With cells of 2, an x of 4.7 is 2.35 cells, which rounds to 2 and gives 4. Small drags
    // therefore keep the same middle and cost no rays.
    const glm::vec3 at = Host().Position(),
                    middle(std::nearbyint(at.x / _size) * _size, at.y, std::nearbyint(at.z / _size) * _size);
    const bool isNew = _lastTest != middle;
    if (isNew) _wasAnyCellObstructed = false;
    for (const Cell& cell : _cells) {
        const glm::vec3 place = middle + cell.offset;
        // Needed on frames without a new test too, since the cells hang from a host that moves and
        // would leave the lattice with it.
        cell.renderer->Host().SetPosition(place);
        if (!isNew) continue;
        const bool taken = IsObstructed(place);
        cell.renderer->SetMaterial(taken ? _taken : _free);
        _wasAnyCellObstructed |= taken;
    }
    _lastTest = middle;
    if (!_wasAnyCellObstructed) _lastUnobstructed = middle;
}

}  // namespace Orvex
