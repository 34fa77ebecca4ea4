#pragma once

#include "tutorial/lessons/Lessons.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class CameraFocus;
class FogOfWarPoi;
class InventoryManager;
class IPlayerApi;
class MapMoments;
class MapObjects;
class OwnPlaces;
class PlayerInventoryUpdate;
class PlayerProfileManager;

// What only those are taught who know the old story of the game: places and people on the way, the banner of
// an outpost, and where a hometown goes.
class OldLessons : public Lessons {
public:
    void OnCreate() override;

private:
    bool IsDue(const char* step) const;

    Task<> ShowFog(Ref<FogOfWarPoi> fog);
    Task<> ShowResourceCenter(MapEntity center);
    Task<> ShowSurroundings();
    Task<> ShowBanner(Ref<Node> banner);
    bool ArePeopleNew() const;
    Task<> ShowPeople();
    Task<> ShowPlacement();
    Task<> PointAtHometown();

    Inject<CameraFocus> _camera;
    Inject<InventoryManager> _inventoryManager;
    Inject<IPlayerApi> _playerApi;
    Inject<MapMoments> _moments;
    Inject<MapObjects> _mapObjects;
    Inject<OwnPlaces> _places;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    bool _hasPlaced = false;
};

}  // namespace Orvex
