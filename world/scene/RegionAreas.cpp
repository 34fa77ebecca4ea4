/*
 * Draws regions as tinted areas with a brighter border on the map. The first display of a region
 * builds a mesh for each usable loop of its outline, all with one material; later ones just move
 * the focus to it. The nodes hang below the map's node and are shifted whenever its offset
 * changes, since their positions are relative to it.
 */
#include "world/scene/RegionAreas.h"

#include "engine/motion/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "protocol/geo/Shape.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/data/Layers.h"
#include "runtime/math/Triangulator.h"
#include "world/scene/Map.h"
#include "world/scene/TileLook.h"

namespace Orvex {

void RegionAreas::OnCreate() {
    On<RefreshMapOffset>([this](const RefreshMapOffset& signal) {
        for (auto& [id, area] : _areas)
            for (const Ref<Node>& node : area.nodes)
                node->SetLocalPosition(node->LocalPosition() + glm::vec3(signal.Diff()));
    });
}

static std::shared_ptr<Material> Fill(const Color& tint) {
    // vUv.x runs from 1 at the inner edge of the border to 0 at the outline. Opacity thus rises
    // from 0.1 to 0.4, or from 0.2 to 0.8 with full focus.
    static const auto kShader = std::make_shared<Shader>(R"(
        uniform float _Focus;
        vec4 Surface(vec4 c) {
            float border = 1.0 - vUv.x;
            return vec4(c.rgb, mix(0.1, 0.2, _Focus) + border * mix(0.3, 0.6, _Focus));
        })");
    auto material = std::make_shared<Material>(kShader);
    material->blend = Material::Blend::Transparent;
    material->order = TileLook::kOnTop;
    material->Set("_Color", tint);
    return material;
}

void RegionAreas::Focus(Area& area, bool focused) {
    // An earlier fade would fight over the same value. The new one starts from wherever that
    // stopped, so nothing jumps.
    KillTweensOf(area.material.get());
    const float from = area.material->Float("_Focus"), to = focused ? 1 : 0;
    Animate(*this, from, to, 0.2f, [material = area.material](float value) {
        material->Set("_Focus", value);
    }).SetTarget(area.material.get());
}

void RegionAreas::DisplayRegionArea(const Rpc::RegionMapObjectProto& region, const Color& tint) {
    for (auto& [id, area] : _areas)
        if (id != region.region_id()) Focus(area, false);
    const auto [found, isNew] = _areas.try_emplace(region.region_id());
    Area& area = found->second;
    // A known region keeps its meshes and its colour; the tint counts for new ones, and
    // UpdateRegionColor changes it later.
    if (isNew) {
        area.material = Fill(tint);
        for (const auto& loop : region.multi_polygon()) {
            std::vector<glm::vec3> points;
            constexpr float kApart = 0.01f;
            for (const auto& vertex : loop.vertex()) {
                const glm::vec3 point =
                    _map->LocationToMapPosition({vertex.lat_degrees(), vertex.lng_degrees()});
                // Points that nearly coincide would leave MapRegionMesh a side without a direction
                // to normalize.
                if (points.empty() || glm::distance(point, points.back()) > kApart) points.push_back(point);
            }
            // Outlines may repeat their first point at the end, which would make such a side too.
            while (points.size() > 1 && glm::distance(points.front(), points.back()) <= kApart)
                points.pop_back();
            if (points.size() < 3) continue;
            constexpr float kBorder = 0.015f;
            Node& node = _map->Host().AddChild("Region");
            node.SetLayer(Layers::Terrain);
            auto& renderer = node.Add<MeshRenderer>();
            renderer.mesh = std::make_shared<Mesh>(MapRegionMesh(points, kBorder));
            renderer.SetMaterial(area.material);
            renderer.castsShadow = false;
            area.nodes.push_back(node);
        }
    }
    Focus(area, true);
}

void RegionAreas::UpdateRegionColor(const std::string& regionId, const Color& tint) {
    const auto found = _areas.find(regionId);
    if (found != _areas.end()) found->second.material->Set("_Color", tint);
}

void RegionAreas::Clear() {
    for (auto& [id, area] : _areas)
        for (const Ref<Node>& node : area.nodes) node->Destroy();
    _areas.clear();
}

// Each outline point gets an inner twin. A band between both rings forms the border, and the
// triangulated inner ring fills the rest.
Mesh RegionAreas::MapRegionMesh(std::span<const glm::vec3> loop, float border) {
    const size_t count = loop.size();
    float turns = 0;  // more than 0 for a loop that runs clockwise
    for (size_t i = 0; i < count; ++i) {
        const glm::vec3 &a = loop[i], &b = loop[(i + 1) % count];
        // Adds up to twice the area: the unit square from (0, 0) over (0, 1), (1, 1) and (1, 0) in
        // x and z gives 2, so it runs clockwise.
        turns += a.z * b.x - a.x * b.z;
    }
    std::vector<glm::vec3> inner;
    for (size_t i = 0; i < count; ++i) {
        const glm::vec3 &before = loop[(i + count - 1) % count], &at = loop[i],
                        &after = loop[(i + 1) % count];
        const glm::vec3 in = glm::normalize(at - before), out = glm::normalize(after - at);
        const auto inwards = [&](const glm::vec3& way) {
            return glm::vec3(way.z, 0, -way.x) * (turns > 0 ? 1.f : -1.f);
        };
        const glm::vec3 middle = inwards(in) + inwards(out);
        const float reach = glm::dot(middle, middle);  // sharp corners keep their border short
        // On a straight stretch reach is 4 and the point moves by exactly border; at a right angle
        // it is 2, and the point moves by border away from both sides. The floor of 0.5 limits the
        // move to about 2.8 times border and avoids a division by zero where the outline turns
        // back on itself.
        inner.push_back(at + middle * (2 * border / std::max(reach, 0.5f)));
    }
    Mesh mesh;
    // The inner ring comes first, so that the indices from Triangulate fit without a shift; outer
    // points follow at n + i.
    mesh.vertices = inner;
    mesh.vertices.insert(mesh.vertices.end(), loop.begin(), loop.end());
    mesh.uv.assign(count, glm::vec2(1, 0));
    mesh.uv.resize(2 * count, glm::vec2(0));
    for (uint32_t i = 0, n = uint32_t(count); i < n; ++i) {
        const uint32_t before = (i + n - 1) % n;
        // Two triangles for the side that ends at i: with 4 points and i = 0 they are 4, 0, 3 and
        // 3, 7, 4. Loops of the other direction take them backwards, so that the band faces the
        // same way.
        const std::array<uint32_t, 6> band{n + i, i, before, before, before + n, n + i};
        if (turns > 0)
            mesh.triangles.insert(mesh.triangles.end(), band.begin(), band.end());
        else
            mesh.triangles.insert(mesh.triangles.end(), band.rbegin(), band.rend());
    }
    const auto inside = Triangulator::Triangulate(inner);
    mesh.triangles.insert(mesh.triangles.end(), inside.begin(), inside.end());
    return mesh;
}

}  // namespace Orvex
