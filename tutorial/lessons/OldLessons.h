#pragma once

#include "protocol/Forward.h"
#include "tutorial/lessons/Lessons.h"

namespace Orvex {

class CameraFocus;
class InventoryApi;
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

    Task<> ShowResourceCenter(Resource::ResourceType resource);
    Task<> ShowSurroundings();
    Task<> ShowBanner(Ref<Node> banner);
    bool ArePeopleNew() const;
    Task<> ShowPeople();
    Task<> ShowPlacement();
    Task<> PointAtHometown();

    Inject<CameraFocus> _camera;
    Inject<InventoryApi> _inventoryApi;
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
