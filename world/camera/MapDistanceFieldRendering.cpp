/*
 * Draws the terrain around the followed node from straight above into a texture and publishes it,
 * with its position and radius, as shader globals. The globals are set in each late update that
 * has a followed node, but the picture is drawn anew only after a tile update, an enabling or a
 * large enough move, or when every frame is asked for.
 */
#include "world/camera/MapDistanceFieldRendering.h"

#include "engine/core/Euler.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "runtime/data/Layers.h"
#include "world/camera/WorldTargetController.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {

void MapDistanceFieldRendering::OnEnable() {
    _forceNewRender = true;
    On<TileManagerUpdated>([this] { _forceNewRender = true; });
    if (_camera) return;
    _camera = Host().Create<Camera>();
    _camera->SetEnabled(false);  // draws only when told to
    _camera->orthographic = true;
    _camera->shadows = false;
    _camera->farClip = 2000;
    _camera->cullingMask =
        uint32_t(Physics::Mask(Layers::Terrain) | Physics::Mask(Layers::InvalidPlacementTerrain));
    _camera->target = Texture::CreateTarget({kPixels, kPixels});
    _camera->Host().SetLocalRotation(FromEuler({90, 0, 0}));
}

void MapDistanceFieldRendering::OnLateUpdate() {
    const Node* followed = _targets->Followed();
    // Leaves _forceNewRender set, so the drawing is made up for once there is someone to follow.
    if (!followed) return;
    const float radius = _map->MetersToSceneUnits(float(_map->MapAreaRadius()) * kMapRadiusMultiplier);
    // By whole texels, so that nothing shimmers.
    const float texel = 2 * radius / kPixels;
    glm::vec3 place = followed->Position();
    constexpr float kHigh = 1000;
    // With a radius of 512 a texel is 1024 / 1024 = 1 unit, and x = 37.8 becomes 37.
    place = {std::trunc(place.x / texel) * texel, kHigh, std::trunc(place.z / texel) * texel};
    if (renderMapEveryFrame || _forceNewRender || glm::distance(place, _lastPlace) > kRerenderDistance ||
        std::abs(radius - _lastRadius) > kRerenderDistance) {
        _lastPlace = place;
        _lastRadius = radius;
        _camera->Host().SetPosition(place);
        _camera->orthographicSize = radius;
        _camera->Render();
        ++_renders;
    }
    _forceNewRender = false;
    // These describe the picture as last drawn. The current place may be up to 10 units off, and
    // using it would shift the texture against the world.
    _renderer->globals.Set("_MapCamera_Data", glm::vec4(_lastPlace, _lastRadius));
    _renderer->globals.Set("_gSDFMapTexture", _camera->target);
}

}  // namespace Orvex
