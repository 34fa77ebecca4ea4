/*
 * Builds the mesh of one road in the world when the component is created: a dark ribbon with
 * strokes in the faction's colour above it. Both ends are turned into the node's own space, and
 * widths are given in metres.
 */
#include "settlement/roads/WorldViewGameRoad.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Ui.h"
#include "world/scene/Map.h"
#include "world/scene/Ribbon.h"
#include "world/scene/TileLook.h"

namespace Orvex {

void WorldViewGameRoad::OnCreate() {
    const glm::vec3 from = Host().ToLocal(_map->LocationToGlobalMapPosition(_data.PoiA));
    const glm::vec3 to = Host().ToLocal(_map->LocationToGlobalMapPosition(_data.PoiB));
    // Without a length there is no direction, and the division for "way" below would be by zero.
    if (from == to) return;
    // The road keeps its size on the map, whatever the scale of its anchor.
    const float metre = _map->MetersToSceneUnits(1) / Host().WorldScale().x;
    auto mesh = std::make_shared<Mesh>();
    Ribbon ground(*mesh, Rgb(0x3C3428));
    ground.round = true;
    ground.Add(std::array{from, to}, 7 * metre);
    Ribbon stroke(*mesh, UI::FactionColors::Get(*Ui::In(Scope()).theme, _data.faction));
    const float length = glm::distance(from, to), segment = 100 * metre;
    const glm::vec3 way = (to - from) / length;
    // Each stroke fills 90 of 100 metres. A road of 250 metres gets them at 0 to 90, 100 to 190
    // and 200 to 250.
    for (float at = 0; at < length; at += segment)
        stroke.Add(std::array{from + way * at, from + way * std::min(at + 0.9f * segment, length)},
                   3 * metre);
    auto& renderer = Host().Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.castsShadow = renderer.solid = false;
    // One white material serves all roads, as the colours are given to the ribbons.
    static const auto kLook = [] {
        auto look = Material::Unlit(kWhite);
        look->blend = Material::Blend::Transparent;
        look->order = TileLook::kOnTop;
        return look;
    }();
    renderer.SetMaterial(kLook);
}

}  // namespace Orvex
