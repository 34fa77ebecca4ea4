/*
 * Keeps the shown part of the Earth in step with the player, the totem, the camera and the chosen
 * mode. Position and mode signals end in SetMapViewPoint, which stores the view point in the
 * current view, hands it to the tiles and moves the origin of the scene if needed. OnUpdate
 * repeats a view that was not accepted, widens the map as the camera rises and passes the
 * registered views to the plugin. A preload borrows the same path to visit wider radii, and
 * _preloading holds other changes back from the tiles meanwhile.
 */
#include "world/scene/Map.h"

#include "engine/core/Log.h"
#include "engine/render/SceneRenderer.h"
#include "maps/MapTiles.h"
#include "maps/Mercator.h"
#include "platform/plugin/DeviceManager.h"
#include "platform/plugin/MapViewManager.h"
#include "runtime/math/Geo.h"
#include "world/WorldSignals.h"
#include "world/scene/TileManager.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {

namespace Maps = Corvane::Platform::Maps;

void Map::OnJoin() { Host().SetLocalScale(glm::vec3(kMapScale)); }

void Map::OnCreate() {
    _tileManager->Host().SetParent(Host());
    On(&Map::OnModeChanged);
}

void Map::OnStart() {
    const auto at = _device->CurrentLocation();
    _latestPlayerLatLng = {at.LatitudeDeg, at.LongitudeDeg};
    Log::Info("MAP - Initialized view to (" + std::to_string(at.LatitudeDeg) + ", " +
              std::to_string(at.LongitudeDeg) + ")");
    const ViewPoint view = Around(_latestPlayerLatLng, MinMapAreaRadius());
    // SetMapViewPoint writes through _current, so the view has to be registered first.
    _current = &RegisterView(MapViewMode::FollowPlayer, view);
    SetMapViewPoint(view);
    // Subscribed after the first view exists, as OnPlayerPosition writes to _player without asking
    // whether it is there.
    On(&Map::OnPlayerPosition);
    On(&Map::OnTotemPosition);
    auto& globals = Scope().GetOrAdd<SceneRenderer>().globals;
    globals.Set("_gMapExtraZoomMinCameraY", MinCameraDistance);
    globals.Set("_gMapExtraZoomMaxCameraY", MaxCameraDistance);
    globals.Set("_gMapExtraZoomMaxRadius", float(MaxMapAreaRadius()));
    globals.Set("_gMapExtraZoomTransitionWidth", 150.f);
    Fire(MapInitialized{});
}

glm::vec3 Map::LocationToMapPosition(const LatLng& place) const {
    // Subtracts the offset in doubles and narrows to floats afterwards; the other way round, small
    // distances would be lost in the large numbers of the flat map.
    return Maps::Shortest(Maps::GetPosition(place) - _offset);
}
glm::vec3 Map::LocationToGlobalMapPosition(const LatLng& place) const {
    return Host().ToWorld(LocationToMapPosition(place));
}
LatLng Map::GetLatLngFromMap(const glm::vec3& position) const {
    return Maps::GetWorldLocation(glm::dvec3(position) + _offset);
}
LatLng Map::GetLatLngFromWorld(const glm::vec3& position) const {
    return GetLatLngFromMap(Host().ToLocal(position));
}

float Map::MetersToSceneUnits(float meters) const {
    const double unit = Maps::WebMercator::FromZoomLevel(Maps::kMapLevel, Middle().Latitude) / kMapScale;
    return float(meters / unit);
}
float Map::MetersToMapUnits(float meters) const {
    return Orvex::MetersToMapUnits(meters, _tiles->View().mapAreaRadiusM);
}
float Map::GetDistanceInMeters(const LatLng& from, const LatLng& to) {
    return LatLongToDistance(from.Latitude, from.Longitude, to.Latitude, to.Longitude);
}

// At 60 degrees the cosine is a half, so 1000 metres become 500 and 3600 become 1800.
static int AtLatitude(double radius, double latitude) {
    return int(radius * std::cos(glm::radians(latitude)));
}
int Map::MinMapAreaRadius() const { return AtLatitude(kMapAreaRadius, _latestPlayerLatLng.Latitude); }
int Map::MaxMapAreaRadius() const { return AtLatitude(kMapAreaRadiusLimit, _latestPlayerLatLng.Latitude); }
int Map::MapAreaRadius() const {
    return _current ? int(_current->MimeoViewPoint.mapAreaRadiusM) : MinMapAreaRadius();
}

Map::ViewPoint Map::Around(const LatLng& place, int radius) const {
    return {place.Longitude, place.Latitude, double(radius), double(kGameAreaRadius)};
}
LatLng Map::Middle() const {
    if (!_current) return _latestPlayerLatLng;
    return {_current->MimeoViewPoint.latitudeDeg, _current->MimeoViewPoint.longitudeDeg};
}

static Corvane::Platform::Mimeo::ViewPoint ToMimeoViewPoint(const Map::ViewPoint& view) {
    return {view.longitudeDeg, view.latitudeDeg, view.mapAreaRadiusM, view.gameAreaRadiusM};
}

// The view point matters just for a mode without a view yet; a known one comes back unchanged. The
// reference points into a member, so _current may keep it.
Map::MapView& Map::RegisterView(MapViewMode mode, const ViewPoint& view) {
    auto& known = mode == MapViewMode::FollowPlayer ? _player
                  : mode == MapViewMode::TotemView  ? _totem
                                                    : _strategy;
    if (!known) {
        const bool main = mode == MapViewMode::FollowPlayer;
        known = {main ? _pluginViews->MainViewId : _pluginViews->AddView(ToMimeoViewPoint(view)), mode, view};
    }
    return *known;
}

void Map::SetMapViewPoint(const ViewPoint& view) {
    _current->MimeoViewPoint = view;
    Scope().GetOrAdd<SceneRenderer>().globals.Set("_gMapRadius", float(MapAreaRadius()));
    // During a preload the view point is stored but not shown; Preload finds it there and returns
    // to it.
    if (_preloading) return;
    _accepted = _tiles->SetView(view);
    RefreshOffset(false);
}

// Moves of less than one map unit are left alone unless forced, so that listeners need not shift
// their things at each step: half a unit gives 0.25 and keeps the old origin. An offset of zero
// means that none was set yet.
void Map::RefreshOffset(bool force) {
    const auto& view = _tiles->View();
    const glm::dvec3 origin = Maps::GetPosition({view.latitudeDeg, view.longitudeDeg});
    const glm::dvec3 moved = Maps::Shortest(_offset - origin);
    const bool first = _offset == glm::dvec3(0);
    if (!first && !force && glm::dot(moved, moved) < 1) return;
    _offset = origin;
    _tileManager->SetOffset(origin);
    // Goes out last, so that listeners who ask for positions get them by the new offset. The
    // previous one is rebuilt from the shortest way, and the first time both are equal, which
    // makes Diff() zero.
    Fire(RefreshMapOffset{origin, first ? origin : origin + moved});
}

void Map::OnUpdate() {
    if (!_current) return;
    // Tries again each frame until the tiles accept the view; the camera has no say before that.
    if (!_accepted) return SetMapViewPoint(Around(Middle(), MinMapAreaRadius()));
    FollowCamera();
    for (const auto* view : {&_player, &_strategy, &_totem})
        if (*view) _pluginViews->SetView((*view)->MimeoMapViewId, ToMimeoViewPoint((*view)->MimeoViewPoint));
}

// From high above, more of the map is there.
void Map::FollowCamera() {
    const bool follows = FollowsTarget();
    // Rounded up, so the radius follows whole units of height and not each tremor of the camera.
    const float height = viewer ? std::ceil(viewer->Position().y) : 0;
    const bool was = std::exchange(_zoomedOut, follows && height > MinCameraDistance);
    if (_zoomedOut) {
        // A height of 830 lies halfway between 290 and 1370, which gives a radius of 2300 on the
        // Equator, between 1000 and 3600.
        const float t = (std::min(height, MaxCameraDistance) - MinCameraDistance) /
                        (MaxCameraDistance - MinCameraDistance);
        const int radius =
            int(std::nearbyint(glm::mix(float(MinMapAreaRadius()), float(MaxMapAreaRadius()), t)));
        _tileManager->KeepDeletedMapTiles = true;
        if (radius != int(_tiles->View().mapAreaRadiusM)) SetMapViewPoint(Around(Middle(), radius));
    } else if (was) {
        // A running preload still needs the tiles it has gathered.
        _tileManager->KeepDeletedMapTiles = _preloading;
        if (follows) SetMapViewPoint(Around(Middle(), MinMapAreaRadius()));
        Fire(TileManagerUpdated{});
    }
}

void Map::OnPlayerPosition(const PlayerPositionUpdated& signal) {
    const LatLng place = GetLatLngFromMap(signal.Position);
    if (_mode != MapViewMode::FollowPlayer) {
        // Another view is on screen, so just the player's own moves along, for OnUpdate to pass
        // on.
        _player->MimeoViewPoint = Around(place, MinMapAreaRadius());
        return;
    }
    _latestPlayerLatLng = place;
    // Keeps the wide radius while zoomed out; otherwise each step would shrink the map until the
    // next frame.
    SetMapViewPoint(Around(place, _zoomedOut ? MapAreaRadius() : MinMapAreaRadius()));
}

void Map::OnTotemPosition(const TotemPositionUpdated& signal) {
    _latestTotemLatLng = signal.LatLng;
    if (_mode == MapViewMode::TotemView) SetMapViewPoint(Around(_latestTotemLatLng, MapAreaRadius()));
}

void Map::OnModeChanged(const MapViewModeChanged& signal) {
    // Before OnStart there is no view to change, and the request is dropped.
    if (!_current) return;
    _preloading = _tileManager->KeepDeletedMapTiles = false;
    _mode = signal.ViewMode;
    _tileManager->ShowsAllHouses = _mode == MapViewMode::CustomView || _mode == MapViewMode::StrategyMap;
    const auto& custom = signal.CustomViewPoint;
    if (_mode == MapViewMode::CustomView || _mode == MapViewMode::StrategyMap) {
        // Known strategy views ignore the empty view point. CustomView registers nothing: its
        // point overwrites that of the current view.
        if (_mode == MapViewMode::StrategyMap && (custom || _strategy))
            _current = &RegisterView(_mode, custom.value_or(ViewPoint{}));
        if (custom) SetMapViewPoint(*custom);
        return;
    }
    // Brings the view that is being left back to its least radius, before _current moves on.
    SetMapViewPoint(Around(Middle(), MinMapAreaRadius()));
    const bool totem = _mode == MapViewMode::TotemView;
    const ViewPoint own = Around(totem ? _latestTotemLatLng : _latestPlayerLatLng, MinMapAreaRadius());
    _current = &RegisterView(_mode, own);
    SetMapViewPoint(totem && custom ? *custom : own);
    RefreshOffset(true);
    // Makes the next OnUpdate set the view once more.
    _accepted = false;
}

// While one preload runs, a second call just logs, and its onComplete is not kept.
void Map::PreloadZoomLevels(std::function<void()> onComplete) {
    if (_preload.Running())
        Log::Info("PreloadZoomLevels is already running.");
    else
        _preload = Preload(std::move(onComplete));
}

Task<> Map::Preload(std::function<void()> onComplete) {
    Log::Info("Map preload waiting for cobaltine initialization...");
    while (!_current || !_accepted) co_await NextFrame();
    Log::Info("Begin preloading zoom levels.");
    const LatLng middle = Middle();
    const double began = Loop().clock.realTime;
    ViewPoint back = _current->MimeoViewPoint, applied = back;
    const auto same = [](const ViewPoint& a, const ViewPoint& b) {
        return a.latitudeDeg == b.latitudeDeg && a.longitudeDeg == b.longitudeDeg;
    };
    _preloading = _tileManager->KeepDeletedMapTiles = true;
    constexpr int kSteps = 5;
    for (int step = 0; step < kSteps && _preloading; ++step) {
        // Somebody moved the view during the wait, so the way back leads to the new place.
        if (step && !same(_current->MimeoViewPoint, applied)) back = _current->MimeoViewPoint;
        // Squaring puts the steps closer together near the ground: on the Equator the radii are
        // 1000, 1104, 1416, 1936 and 2664.
        const float t = std::pow(float(step) / kSteps, 2.f);
        const float radius =
            std::nearbyint(glm::mix(float(MinMapAreaRadius()), float(MaxMapAreaRadius()), t));
        applied = Around(middle, int(radius));
        // Lifted for this one call, which would otherwise store the view point without loading a
        // tile.
        _preloading = false;
        SetMapViewPoint(applied);
        _preloading = true;
        co_await Seconds(0.1);
        while (_tileManager->AreMapTilesLoading()) co_await NextFrame();
    }
    _tileManager->KeepDeletedMapTiles = _zoomedOut;
    // Has to be cleared before the view is set, or the tiles would not hear of it. If it was
    // cleared already, somebody interrupted and the view is left as it is.
    if (std::exchange(_preloading, false)) {
        SetMapViewPoint(Around({back.latitudeDeg, back.longitudeDeg}, MinMapAreaRadius()));
        co_await NextFrame();
    } else {
        Log::Info("Map.PreloadZoomLevels interrupted.");
    }
    Log::Info("Finished preloading zoom levels in " + std::to_string(Loop().clock.realTime - began) +
              " seconds.");
    // Called after an interruption as well.
    if (onComplete) onComplete();
}

}  // namespace Orvex
