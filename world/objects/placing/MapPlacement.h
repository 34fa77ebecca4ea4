#pragma once

#include "app/screens/Screen.h"
#include "runtime/math/LatLng.h"

namespace Orvex {

class CameraFocus;
class CameraOrbitController;
class Deals;
class Effects;
class FloatingObjectDragMotion;
class Hex4FX;
class IPlayerApi;
class Map;
class MapLook;
class MapObjects;
class OrvexTelemetry;
class OwnPlaces;
class PlacementGrid;
class PlacementHorns;
class PlayerApi;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class QuestChainController;
class SoundManager;
class TileManager;
class TotemsController;
class WorldCameraGestures;

// The player has dragged what they place, and let go of it.
struct PlacementMoved {};
// What the player has put on the map stands there.
struct PlacementComplete {
    bool isValid = true;
    glm::vec3 spawnedPosition{0};
};

// The player puts a garden or a settlement on the map with a card: drags it to a free spot nearby, and has
// the next garden in hand after that. A settlement that stands already moves.
class MapPlacement : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnReturn() override {}
    void OnBackKey() override;
    void OnUpdate() override;
    void OnDestroy() override;

    struct Kind;
    // By its card; null for cards that aren't for the map.
    static const Kind* KindOf(std::string_view card);

private:
    using Point = Corvane::Platform::Maps::LatLng;
    static const Kind kKinds[];
    // Ask the server.
    Task<> PlaceGarden(Point place, bool isValid);
    Task<> PlaceHometown(Point place, bool isValid);
    Task<> PlaceSolo(Point place, bool isValid);
    bool IsPlaced() const;

    Task<> BeginPlacement();
    Task<> Place();
    Task<> Celebrate(std::string id, glm::vec3 spot);
    // Tells why, and leaves.
    void Cancel(const char* reason);
    bool FindSpot();
    void Carry();
    void SetPlacing(bool placing);
    std::vector<std::string> HeldCards() const;  // uids of those like the one that is placed

    Slot<Element> _footerPlacement{this, "footerPlacement"}, _footerPlaced{this, "footerPlaced"},
        _busy{this, "busy"};
    Slot<Button> _closeButton{this, "closeButton"}, _confirmButton{this, "confirmButton"},
        _doneButton{this, "doneButton"}, _nextButton{this, "nextButton"};
    Slot<Label> _question{this, "question"}, _success{this, "success"}, _error{this, "error"},
        _remaining{this, "remaining"}, _moves{this, "moves"};

    Inject<CameraFocus> _camera;
    Inject<CameraOrbitController> _orbit;
    Inject<Deals> _deals;
    Inject<Effects> _effects;
    Inject<Map> _map;
    Inject<MapLook> _look;
    Inject<MapObjects> _mapObjects;
    Inject<OwnPlaces> _ownPlaces;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _quests;
    Inject<SoundManager> _sound;
    Inject<OrvexTelemetry> _telemetry;
    Inject<TileManager> _tiles;
    Inject<WorldCameraGestures> _gestures;

    const Kind* _kind = nullptr;
    std::string _cardUid;
    Ref<Node> _marker, _model;  // where it would stand, and what hangs above that
    Ref<PlacementGrid> _grid;
    Ref<Hex4FX> _tint;
    Ref<FloatingObjectDragMotion> _swing;
    Ref<PlacementHorns> _horns;
    // Set aside meanwhile. They may be gone when this ends.
    Ref<Node> _avatar, _before;  // the latter is where it stood until now
    Ref<WorldCameraGestures> _zoom;
    Tween _slide;
    bool _placing = false, _isIncomplete = false;  // the latter as long as the map around it still comes
    // Where the marker lies until the player moves it, and when another spot may be looked for.
    glm::vec3 _found{};
    double _nextSearch = 0;
    // The first one can't be put off; it may stand anywhere if there is no free spot.
    bool _isFirst = false;
};

// Cards that belong on the map lead there.
class CardsForTheMap : public Service {
public:
    void OnCreate() override;

private:
    Task<> Place(std::string card);
    Inject<TotemsController> _totems;
};

}  // namespace Orvex
