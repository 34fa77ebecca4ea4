/*
 * Draws the road once, on creation, as two ribbons along the same points in a single mesh.
 */
#include "settlement/roads/MapRoad.h"

#include "app/widgets/FactionVisuals.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Ui.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/scene/Map.h"
#include "world/scene/Ribbon.h"
#include "world/scene/TileLook.h"

namespace Orvex {

void MapRoad::OnCreate() {
    const Rpc::RoadMapEntity& road = _entity->road_object();
    std::vector<glm::vec3> points;
    // The points go into the host's own space, so the road follows its anchor.
    for (const auto& point : road.line().points())
        points.push_back(Host().ToLocal(_map->LocationToGlobalMapPosition(PlaceOf(point))));
    const Color color = UI::FactionColors::Get(*Ui::In(Scope()).theme, road.faction_color());
    // The road keeps its width on the map, whatever the scale of its anchor.
    const float width = _map->MetersToSceneUnits(1) / Host().WorldScale().x;
    auto mesh = std::make_shared<Mesh>();
    // The dark ribbon is added first, so that the coloured one lies over it. With widths of 7 and
    // 4 metres, 1.5 metres of edge show on each side.
    Ribbon(*mesh, Rgb(0x3C3428)).Add(points, 7 * width);
    Ribbon(*mesh, color).Add(points, 4 * width);
    auto& renderer = Host().Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.castsShadow = renderer.solid = false;
    // One material serves all roads, so a change to it would show on each of them. It is white
    // because the colours are in the mesh.
    static const auto kLook = [] {
        auto look = Material::Unlit(kWhite);
        look->blend = Material::Blend::Transparent;
        look->order = TileLook::kOnTop;
        return look;
    }();
    renderer.SetMaterial(kLook);
}

}  // namespace Orvex
