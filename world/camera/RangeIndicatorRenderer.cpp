/*
 * Draws a flat ring around the followed target and keeps its size in step with the range. Signals
 * change the range or the mode, Refresh picks the wanted radius and starts a tween of _shown, and
 * OnLateUpdate turns _shown from metres into scene units and applies it. The same radius goes to
 * the renderer's globals for shaders to use.
 */
#include "world/camera/RangeIndicatorRenderer.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "services/inventory/InventorySignals.h"
#include "world/WorldSignals.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/HideOnExtremeZoomOut.h"
#include "world/scene/Map.h"
#include "world/scene/TileLook.h"

namespace Orvex {

void RangeIndicatorRenderer::OnCreate() {
    _ring = Host().AddChild("Ring");
    auto& renderer = _ring->Add<MeshRenderer>();
    // Two units wide, so the scale set in OnLateUpdate is the radius itself.
    renderer.mesh = std::make_shared<Mesh>(Shapes::Plane({2, 2}));
    renderer.castsShadow = renderer.solid = false;
    // r is 0 in the middle and 1 at the sides of the plane; the corners beyond are cut away. The
    // fill rises from 0.05 to 0.18 alpha towards the rim, and the white line lies between about
    // 0.965 and 1.
    const auto material = std::make_shared<Material>(std::make_shared<Shader>(R"(
        uniform float IS_BOOSTED_ON;
        vec4 Surface(vec4 c) {
            float r = length(vUv.xy * 2.0 - 1.0);
            float edge = smoothstep(0.965, 0.975, r) * (1.0 - smoothstep(0.99, 1.0, r));
            vec3 within = mix(vec3(0.17, 0.52, 0.71), vec3(0.95, 0.68, 0.15), IS_BOOSTED_ON);
            float alpha = max(edge * 0.95, 0.05 + 0.13 * smoothstep(0.6, 1.0, r));
            return vec4(mix(within, vec3(1.0), edge), r > 1.0 ? 0.0 : alpha);
        })"));
    material->blend = Material::Blend::Transparent;
    material->order = TileLook::kOnTop;
    renderer.SetMaterial(material);
    Host().Add<HideOnExtremeZoomOut>().renderers = {renderer};

    // Set directly, so the first Refresh lets the ring grow from 0.
    _range = _gpsProvider->InteractionRange();
    Refresh();
    const auto readAnew = [this] { SetRange(_gpsProvider->InteractionRange()); };
    On<InventoryApiUpdatedSignal>(readAnew);
    On<TargetActivated>(readAnew);
    On<PlacementOpened>([this] {
        _isInPlacementMode = true;
        Refresh();
    });
    On<PlacementClosed>([this] {
        _isInPlacementMode = false;
        Refresh();
    });
    const auto show = [this] { ShowRing(true); };
    const auto hide = [this] { ShowRing(false); };
    On<SettlementOpened>(hide);
    On<SettlementClosed>(show);
    On<ResourceCenterOpened>(hide);
    On<ResourceCenterClosed>(show);
    On<HideAllPOIs>(hide);
    On<ShowAllPOIs>(show);
    On<MapStageOpened>(hide);
    On<MapStageClosed>(show);
}

void RangeIndicatorRenderer::SetRange(float range) {
    // An unchanged range must not restart the tween, as the signals can come without any change.
    if (std::exchange(_range, range) != range) Refresh();
}
void RangeIndicatorRenderer::SetIsBoosted(bool boosted) {
    _isBoosted = boosted;
    Refresh();
}

void RangeIndicatorRenderer::Refresh() {
    const float wanted = _isInPlacementMode ? _gpsProvider->PlacementRange() : _range;
    // The boost colour gives way while something is being placed, because the ring then shows the
    // placement range.
    _renderer->globals.Set("IS_BOOSTED_ON", _isBoosted && !_isInPlacementMode ? 1.f : 0.f);
    _growth.Kill();
    // Starts from the radius shown now, so a change in the middle of a tween causes no jump.
    _growth = Animate(*this, _shown, wanted, 0.25f, [this](float range) { _shown = range; });
    _growth.SetEase(Ease::OutCubic);
}

void RangeIndicatorRenderer::OnLateUpdate() {
    _renderer->globals.Set("_gPlayerInteractionRadius", _shown);
    // With nobody to follow, the ring stays where it was.
    if (const Node* followed = _targets->Followed()) Host().SetPosition(followed->Position());
    const float radius = _map->MetersToSceneUnits(_shown);
    _ring->SetLocalScale({radius, 1, radius});
}

}  // namespace Orvex
