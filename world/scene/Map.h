#pragma once

#include "engine/core/Node.h"
#include "engine/text/EnumNames.h"
#include "maps/TileSelection.h"
#include "platform/plugin/N2Api.h"
#include "runtime/math/LatLng.h"

namespace Corvane::Platform::Maps {
class MapTiles;
}
namespace Corvane::Platform::Mimeo {
class DeviceManager;
class MapViewManager;
}  // namespace Corvane::Platform::Mimeo

namespace Orvex {

class TileManager;
struct PlayerPositionUpdated;
struct TotemPositionUpdated;

// What the map shows.
NAMED_ENUM(MapViewMode, int32_t, FollowPlayer, CustomView, StrategyMap, TotemView)

struct MapInitialized {};  // there is a first view
struct MapTapped {
    glm::vec2 Loc;
};
// Asks for another view. The first one of the strategy map needs a view point.
struct MapViewModeChanged {
    MapViewMode ViewMode{};
    std::optional<Corvane::Platform::Maps::ViewPoint> CustomViewPoint{};
};
// The scene lies around another place of the flat map: whoever keeps positions on the map adds Diff() to
// them, or kMapScale times that to positions in the world.
struct RefreshMapOffset {
    glm::dvec3 Offset, PrevOffset;
    glm::dvec3 Diff() const { return PrevOffset - Offset; }
};

// Decides which part of the Earth is in the scene, and knows where places lie in it. Its node holds the map;
// kMapScale scene units are one of its own.
class Map : public Component {
public:
    using ViewPoint = Corvane::Platform::Maps::ViewPoint;
    using ViewMode = MapViewMode;

    struct MapView {
        int32_t MimeoMapViewId = 0;
        MapViewMode ViewMode{};
        ViewPoint MimeoViewPoint;
    };

    void OnJoin() override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    // --- Where places are
    glm::vec3 LocationToMapPosition(const LatLng& place) const;  // on the map's node
    glm::vec3 LocationToGlobalMapPosition(const LatLng& place) const;
    LatLng GetLatLngFromMap(const glm::vec3& position) const;
    LatLng GetLatLngFromWorld(const glm::vec3& position) const;
    // In scene units, near the player.
    float MetersToSceneUnits(float meters) const;
    float MetersToMapUnits(float meters) const;
    static float GetDistanceInMeters(const LatLng& from, const LatLng& to);

    // --- What is shown
    MapViewMode Mode() const { return _mode; }
    const MapView* CurrMapView() const { return _current; }
    // Null until there is one.
    const MapView* PlayerMapView() const { return _player ? &*_player : nullptr; }
    const MapView* TotemMapView() const { return _totem ? &*_totem : nullptr; }
    bool IsCurrent(MapViewMode mode) const { return _current && _current->ViewMode == mode; }
    // The player's figure or the totem is in its middle.
    bool FollowsTarget() const {
        return IsCurrent(MapViewMode::FollowPlayer) || IsCurrent(MapViewMode::TotemView);
    }
    // So far that there is more of the map, in less detail.
    bool IsZoomedOut() const { return _zoomedOut; }
    bool HasInitializedViewpoint() const { return _current; }
    // Metres.
    int MapAreaRadius() const;
    int GameAreaRadius() const { return kGameAreaRadius; }
    int MinMapAreaRadius() const;
    int MaxMapAreaRadius() const;
    const LatLng& LatestPlayerLatLng() const { return _latestPlayerLatLng; }
    const LatLng& LatestTotemLatLng() const { return _latestTotemLatLng; }

    // Heights of the camera between which the map grows to its widest.
    static constexpr float MinCameraDistance = 290, MaxCameraDistance = 1370;
    Ref<Node> viewer;  // the camera

    // Loads what is seen from further away once, and comes back.
    void PreloadZoomLevels(std::function<void()> onComplete = {});
    void InterruptPreloading() { _preloading = false; }

private:
    static constexpr int kGameAreaRadius = 500;
    // On the Equator; less towards the poles, so that as much of the scene is covered everywhere.
    static constexpr double kMapAreaRadius = 1000, kMapAreaRadiusLimit = 3600;

    MapView& RegisterView(MapViewMode mode, const ViewPoint& view);
    ViewPoint Around(const LatLng& place, int radius) const;
    LatLng Middle() const;
    void SetMapViewPoint(const ViewPoint& view);
    void RefreshOffset(bool force);
    void FollowCamera();
    void OnPlayerPosition(const PlayerPositionUpdated& signal);
    void OnTotemPosition(const TotemPositionUpdated& signal);
    void OnModeChanged(const MapViewModeChanged& signal);
    Task<> Preload(std::function<void()> onComplete);

    Inject<Corvane::Platform::Maps::MapTiles> _tiles;
    Inject<Corvane::Platform::Mimeo::MapViewManager> _pluginViews;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _device;
    Inject<TileManager> _tileManager;

    MapViewMode _mode = MapViewMode::FollowPlayer;
    std::optional<MapView> _player, _totem, _strategy;
    MapView* _current = nullptr;
    LatLng _latestPlayerLatLng, _latestTotemLatLng;
    glm::dvec3 _offset{0};
    bool _accepted = false, _zoomedOut = false, _preloading = false;
    Task<> _preload;
};

}  // namespace Orvex
