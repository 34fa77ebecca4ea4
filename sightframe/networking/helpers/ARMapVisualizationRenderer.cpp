/*
 * Puts a sphere at the origin of each map that the session adds or updates. Map events create or
 * move the spheres, while a peer state event decides whether they can be seen. Until this device
 * itself is stable they stay inactive; after that, new ones start out active.
 */
#include "sightframe/networking/helpers/ARMapVisualizationRenderer.h"

#include <glm/gtx/color_space.hpp>

#include "engine/core/Node.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "runtime/math/Random.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Sightframe {

void ARMapController::VisualizeMap(const ARMap& map) {
    if (!_marker) {
        _marker = Host().Add<MeshRenderer>();
        _marker->mesh = std::make_shared<Mesh>(Shapes::Sphere(0.5f));
        const auto upper = [] { return Orvex::OrvRandom::Range(0.5f, 1.f); };
        // The hue is in degrees, so it falls between 180 and 360; saturation and value of at least
        // 0.5 avoid dark and grey tones.
        const glm::vec3 color = glm::rgbColor(glm::vec3(upper() * 360, upper(), upper()));
        _marker->SetMaterial(Material::Unlit(Color(color, 1)));
    }
    Host().SetPosition(MatrixUtils::ToPosition(map.transform));
    Host().SetRotation(MatrixUtils::ToRotation(map.transform));
    Host().SetLocalScale(glm::vec3(0.05f * map.worldScale));
}

void ARMapVisualizationRenderer::OnCreate() {
    _hub->DidAddMaps.Add(*this, [this](IARSession&, const Maps& maps) { Show(maps); });
    _hub->DidUpdateMaps.Add(*this, [this](IARSession&, const Maps& maps) { Show(maps); });
    _networking->DidReceiveStateFromPeer.Add(
        *this, [this](IARNetworking& networking, PeerState state, const Peer& peer) {
            // States of other peers arrive here too. Nothing sets the flag back, so the spheres
            // stay when stability is lost.
            if (state != PeerState::Stable || networking.Networking().Self() != peer) return;
            _mapVisibility = true;
            for (const auto& [identifier, controller] : _mapLookup)
                if (controller) controller->Host().SetActive(true);
        });
}

void ARMapVisualizationRenderer::Show(const Maps& maps) {
    for (const ARMap& map : maps) {
        // An unknown identifier gets an empty entry, so an update for a map not seen before
        // creates its sphere as well.
        Ref<ARMapController>& controller = _mapLookup[map.identifier];
        if (!controller) {
            controller = Host().AddChild("Map").Add<ARMapController>();
            controller->Host().SetLayer(Host().Layer());
            controller->Host().SetActive(_mapVisibility);
        }
        controller->VisualizeMap(map);
    }
}

}  // namespace Sightframe
