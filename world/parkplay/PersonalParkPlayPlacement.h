#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

class CameraFocus;
class Effects;
class Map;
class MapLook;
class MapObjects;
class PlacementGrid;
class PlayerApi;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class QuestChainController;
class SoundManager;
class TileManager;
class WorldCameraGestures;

// The new garden stands there.
struct PlacementComplete {
    bool isValid = true;
    glm::vec3 spawnedPosition{0};
};

// The player puts a garden on the map: drags it to a free spot nearby, and has the next card in hand after
// that.
class PersonalParkPlayPlacement : public Screen {
public:
    static constexpr char kScreen[] = "PlacePersonalParkPlayTile";

    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Task<> BeginPlacement();
    Task<> Place();
    Task<> Celebrate(std::string garden, glm::vec3 spot);
    void SetPlacing(bool placing);
    std::vector<std::string> HeldCards() const;  // uids of those like the one that is placed

    Slot<Element> _footerPlacement{this, "footerPlacement"}, _footerPlaced{this, "footerPlaced"},
        _busy{this, "busy"};
    Slot<Button> _closeButton{this, "closeButton"}, _confirmButton{this, "confirmButton"},
        _doneButton{this, "doneButton"}, _nextButton{this, "nextButton"};
    Slot<Label> _error{this, "error"}, _remaining{this, "remaining"};

    Inject<CameraFocus> _camera;
    Inject<Effects> _effects;
    Inject<Map> _map;
    Inject<MapLook> _look;
    Inject<MapObjects> _mapObjects;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _quests;
    Inject<SoundManager> _sound;
    Inject<TileManager> _tiles;
    Inject<WorldCameraGestures> _gestures;

    std::string _cardId, _cardUid;
    Ref<Node> _marker, _model;  // where it would stand, and what hangs above that
    Ref<PlacementGrid> _grid;
    // Set aside meanwhile. They may be gone when this ends.
    Ref<Node> _avatar;
    Ref<WorldCameraGestures> _zoom;
    bool _placing = false;
    // The first one can't be put off; it may stand anywhere if there is no free spot.
    bool _isFirst = false;
};

}  // namespace Orvex
