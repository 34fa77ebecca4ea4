/*
 * Shows the world's terrain from straight above in a part of the screen, and lets fingers and
 * wheel move it. Everything that moves the view goes through LookAt, which keeps the values in
 * range and marks a change; OnLateUpdate then calls Look, which tells the map what is in view,
 * sets the camera and runs Moved. Far out, Draw lays a picture of the world over the scene.
 * OnEnable switches the map's renderer over and OnDisable switches it back, so the two must stay a
 * pair.
 */
#include "progression/rankings/LocalMap.h"

#include "engine/core/Euler.h"
#include "engine/paint/Painter.h"
#include "engine/paint/Sprite.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/data/Layers.h"
#include "world/mapview/WorldPicture.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/Map.h"
#include "world/scene/Stage.h"
#include "world/scene/TileManager.h"

namespace Orvex {

static constexpr float kAbove = 0.15f;  // where the middle lies: a sheet covers the lower part

void LocalMap::OnJoin() {
    TouchArea::OnJoin();
    // The stage hangs beside the map in the world and not under this element, so it has to be
    // switched on, off and destroyed by hand.
    _stage = _map->Host().Parent()->AddChild("StrategyMap");
    _stage->SetActive(false);
    _stage->Add<Stage>();
    _camera = _stage->Create<Camera>();
    _camera->Host().SetRotation(FromEuler({90, 0, 0}));
    _camera->orthographic = true;
    _camera->shadows = false;
    _camera->clear = Camera::Clear::Color;
    _camera->background = Rgb(0xDFE6E4);
    // Terrain only: whatever lies on other layers doesn't show from up here.
    _camera->cullingMask = 1u << Layers::Terrain | 1u << Layers::InvalidPlacementTerrain;
}

void LocalMap::OnCreate() {
    _transform = Host().Add<TransformGesture>();
    _transform->Changed.Add(*this, &LocalMap::Drag);
    _transform->Completed.Add(*this, [this] { _fingerZooms = false; });
    Host().Add<PressGesture>().Pressed.Add(*this, &LocalMap::Press);
    _tap = Host().Add<TapGesture>();
    _tap->Tapped.Add(*this, [this] { Tapped.Run(Transform().ToLocal(_tap->ScreenPosition())); });
}

void LocalMap::OnEnable() {
    _tiles->SwitchMapRenderer(true);
    _stage->SetActive(true);
    _stage->Get<Stage>()->Look().fog = false;
    // A distance of 0 means that LookAt was never called, so there is no place to show yet.
    // Otherwise a reopened map has to be told its view again.
    _changed = _distance > 0;
}
void LocalMap::OnDisable() {
    TouchArea::OnDisable();
    _glide.Kill();
    if (!_stage) return;  // the world has gone before
    _stage->SetActive(false);
    _tiles->SwitchMapRenderer(false);
    Fire(MapViewModeChanged{_totems->IsTotemModeActivated() ? MapViewMode::TotemView
                                                            : MapViewMode::FollowPlayer});
}
void LocalMap::OnDestroy() {
    if (_stage) _stage->Destroy();
}

void LocalMap::LookAt(const LatLng& place, float distance) {
    constexpr double kPole = 89.999999;
    // Longitude wraps around: 190 becomes -170.
    _middle = {std::clamp(place.Latitude, -kPole, kPole), std::remainder(place.Longitude, 360)};
    _distance = std::clamp(distance, kNearest, kFurthest);
    _changed = true;
}

void LocalMap::GlideTo(const LatLng& place) {
    _glide.Kill();
    const double north = place.Latitude - _middle.Latitude;
    // From 170 to -170 the difference is -340, which becomes 20: the glide goes east over the date
    // line, and LookAt wraps the result.
    const double east = std::remainder(place.Longitude - _middle.Longitude, 360);  // the short way
    // The start is fixed, but the distance is read at each step, so zooming during a glide still
    // counts.
    _glide = Animate(*this, 0.5f, [this, from = _middle, north, east](float t) {
        LookAt({from.Latitude + north * t, from.Longitude + east * t}, _distance);
    });
    _glide.SetEase(Ease::OutQuad);
}

void LocalMap::ZoomBy(float factor) { LookAt(_middle, _distance * factor); }

// However many fingers moved it, the map hears of it once a frame.
void LocalMap::OnLateUpdate() {
    // The height is asked first: without a layout the change stays marked for a later frame, as
    // Look divides by the window's size.
    if (Transform().Height() > 1 && std::exchange(_changed, false)) Look();
}

void LocalMap::Look() {
    // The camera draws on the whole screen, of which this is a part. Tiles come in steps: a wide one needs
    // more than half of its width.
    constexpr float kHeight = 50, kOfWidth = 0.85f;
    const Rect window = Transform().WorldArea();
    // A window twice as wide as high reaches 1.7 times the distance, a narrow one just the
    // distance.
    const float reach = _distance * std::max(1.f, kOfWidth * window.Size().x / window.Size().y);
    const Map::ViewPoint view{_middle.Longitude, _middle.Latitude, reach, double(_map->GameAreaRadius())};
    Fire(MapViewModeChanged{MapViewMode::StrategyMap, view});
    const float screen = float(_camera->PixelSize().y), unit = _distance / window.Size().y;
    // In pixels, from the screen's centre to where the middle should show. For a window 1000 high
    // with its centre at 1000, on a screen of 2000, that is 150. At a distance of 2000 metres a
    // pixel is 2 metres, so the camera stands 300 lower in z and the middle appears 150 above the
    // window's centre.
    const float up = window.Center().y + kAbove * window.Size().y - screen / 2;
    const glm::vec3 at = _map->LocationToGlobalMapPosition(_middle);
    _camera->orthographicSize = screen * unit / 2;
    _camera->Host().SetPosition({at.x, kHeight, at.z - up * unit});
    // Last, because PlaceOf reads the camera and listeners may ask it right away.
    Moved.Run();
}

std::optional<glm::vec2> LocalMap::PlaceOf(const LatLng& place) const {
    const glm::vec2 at = _camera->WorldToScreen(_map->LocationToGlobalMapPosition(place));
    if (!Transform().Contains(at)) return {};
    return Transform().ToLocal(at);
}

// From so far away the land has no tiles any more.
void LocalMap::Draw(Painter& painter) {
    constexpr float kNoTiles = 120000, kEquator = 40075017;
    TouchArea::Draw(painter);
    // Nothing up to 60 km, half at 90 km, and the picture alone from 120 km on.
    const float seen = std::clamp(2 * _distance / kNoTiles - 1, 0.0f, 1.0f);
    if (seen == 0) return;
    // Drawn at the first need and kept for all later maps.
    static const auto kWorld = std::make_shared<Texture>(WorldPicture::Draw());
    const glm::vec2 size = Transform().PaintArea().Size();
    const glm::vec2 middle = WorldPicture::PlaceOf(_middle.Latitude, _middle.Longitude);
    // The picture is stretched towards the poles: at 60 degrees its whole width stands for half
    // the equator.
    const float side = kEquator * float(std::cos(glm::radians(_middle.Latitude)));  // of the picture there
    const glm::vec2 part = size / size.y * (_distance / side);
    // The same shift as in Look, so that picture and terrain agree while one fades into the other.
    const float up = kAbove * part.y;
    Sprite sprite{.texture = kWorld};
    sprite.uv = Rect::Around({0.5f + middle.x, 0.5f - middle.y + up}, part);
    painter.Picture(sprite, Transform().PaintArea(), {.tint = {1, 1, 1, seen}});
}

// --- Fingers

bool LocalMap::OnWheel(glm::vec2 turned) {
    // One step of 1 brings the view to 0.85 of its distance, a step of -1 to about 1.18 times.
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::STRATEGY_MAP_ZOOM)) ZoomBy(std::pow(0.85f, turned.y));
    Dragged.Run();
    return true;
}

void LocalMap::Press() {
    constexpr double kDoubleTapSeconds = 0.3;
    const double now = Loop().clock.realTime;
    // A second press within the time turns the drag that follows into a zoom with one finger.
    // _lastPress starts at -1, so that a first press right at the start doesn't count as the
    // second.
    _fingerZooms = now - std::exchange(_lastPress, now) < kDoubleTapSeconds;
}

// What lies under the finger stays there.
void LocalMap::Drag() {
    _glide.Kill();
    const glm::vec2 moved = _transform->DeltaPosition();
    const float height = Transform().WorldArea().Size().y;
    const bool canZoom = _gameMaster->IsFeatureEnabled(FeatureFlags::STRATEGY_MAP_ZOOM),
               canPan = _gameMaster->IsFeatureEnabled(FeatureFlags::STRATEGY_MAP_PAN);
    if (!canZoom && !canPan) return;
    if (_fingerZooms && canZoom) {
        // Powers multiply, so a sixth of the height changes the distance by about 2.7 times, in
        // one move or in many.
        ZoomBy(std::exp(moved.y / height * 6));
    } else {
        const glm::vec2 by = moved * (_distance / height);
        // The land follows the finger, so the middle goes the other way.
        const glm::vec3 at = _map->LocationToGlobalMapPosition(_middle) - glm::vec3(by.x, 0, by.y);
        const LatLng to = _map->GetLatLngFromWorld(at);
        // Outside the radius the middle stays where it was, but spreading the fingers still zooms.
        const bool isNear = canPan && Map::GetDistanceInMeters(to, _anchor) < _radius;
        LookAt(isNear ? to : _middle, _distance / (canZoom ? _transform->DeltaScale() : 1));
    }
    Dragged.Run();
}

}  // namespace Orvex
