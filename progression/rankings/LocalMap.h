#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Gestures.h"
#include "engine/ui/Widgets.h"
#include "runtime/math/LatLng.h"

namespace Engine {
class Camera;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class Map;
class TileManager;
class TotemsController;

// A window onto the land from right above, through which the world's own scene is seen. Fingers and the wheel
// move it; whoever wants to put something on it asks where a place lies now. From far away it is a picture.
class LocalMap : public TouchArea {
public:
    // Metres that fit in from bottom to top.
    static constexpr float kNearest = 415, kFurthest = 1500000;

    void LookAt(const LatLng& place, float distance);
    void GlideTo(const LatLng& place);
    void ZoomBy(float factor);
    // Where it may be dragged around.
    void Bind(const LatLng& anchor, float radius) { _anchor = anchor, _radius = radius; }

    const LatLng& Middle() const { return _middle; }
    float Distance() const { return _distance; }
    // From the middle of this element, in its units; none out of sight.
    std::optional<glm::vec2> PlaceOf(const LatLng& place) const;

    HandlerList<> Moved, Dragged;
    HandlerList<glm::vec2> Tapped;  // from the middle as well

    void OnJoin() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;
    bool OnWheel(glm::vec2 turned) override;
    void Draw(Painter& painter) override;

private:
    void Drag();
    void Press();
    void Look();

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Map> _map;
    Inject<TileManager> _tiles;
    Inject<TotemsController> _totems;
    Ref<Node> _stage;
    Ref<Camera> _camera;
    Ref<TransformGesture> _transform;
    Ref<TapGesture> _tap;
    Tween _glide;
    LatLng _middle, _anchor;
    float _distance = 0, _radius = 2000;
    double _lastPress = -1;
    bool _changed = false, _fingerZooms = false;
};

}  // namespace Orvex
