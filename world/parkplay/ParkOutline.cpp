/*
 * Builds a single mesh of lines and markers for a set of cells when the component is created.
 * Boundaries go into a map of edges that neighbouring cells share, so the number of cells on an
 * edge tells border from inside. Lines are drawn from that map afterwards, once the counts are
 * complete.
 */
#include "world/parkplay/ParkOutline.h"

#include <glm/gtc/matrix_transform.hpp>

#include <map>

#include "engine/core/Euler.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "world/scene/Map.h"

namespace Orvex {

static void AddLine(Mesh& mesh, glm::vec3 from, glm::vec3 to, float width, Color color) {
    const glm::vec3 way = to - from;
    // The box is long in z and is turned about y until z points along the line: from (0,0,0) to
    // (3,0,3) that is 45 degrees. Height has no part in the turn.
    const glm::mat4 place = glm::translate(glm::mat4(1), (from + to) / 2.f) *
                            glm::mat4_cast(FromEuler({0, glm::degrees(std::atan2(way.x, way.z)), 0}));
    mesh.Add(Shapes::Box({width, width, glm::length(way)}).Paint(color), place);
}

void ParkOutline::OnCreate() {
    struct Edge {
        glm::vec3 from, to;
        int cells = 0;
    };
    // Where two cells meet, both have the edge, each in its own direction.
    std::map<std::pair<int64_t, int64_t>, Edge> edges;
    const auto keyOf = [](const glm::vec3& a, const glm::vec3& b) {
        // The middle in tenths of a unit is the same from either end: (1,0,2) and (3,0,4) give
        // (20,30) in both orders.
        const glm::vec3 middle = (a + b) * 5.f;
        return std::pair(std::llround(middle.x), std::llround(middle.z));
    };
    Mesh mesh;
    Bounds box;
    for (const H3Index cell : _cells) {
        const auto boundary = h3ToGeoBoundary(cell);
        for (size_t i = 0; i < boundary.size(); ++i) {
            // The modulo joins the last corner to the first.
            const auto place = [&](size_t corner) {
                return _map->LocationToGlobalMapPosition(boundary[corner % boundary.size()]) -
                       Host().Position();
            };
            Edge& edge = edges[keyOf(place(i), place(i + 1))];
            edge.from = place(i), edge.to = place(i + 1);
            ++edge.cells;
            box.Add(edge.from);
        }
        const glm::vec3 middle = _map->LocationToGlobalMapPosition(h3ToGeo(cell)) - Host().Position();
        mesh.Add(Shapes::Sphere(0.6f, 6).Paint(Rgb(0xFFFFFF)), glm::translate(glm::mat4(1), middle));
    }
    for (const auto& [key, edge] : edges) {
        const bool isBorder = edge.cells == 1;
        AddLine(mesh, edge.from, edge.to, isBorder ? 0.8f : 0.3f, Rgb(isBorder ? 0xC8453F : 0xFFFFFF));
        // Only the start is marked, as the other end is where the next border edge starts.
        if (isBorder)
            mesh.Add(Shapes::Cone(0.6f, 4, 5).Paint(Rgb(0xC8453F)), glm::translate(glm::mat4(1), edge.from));
    }
    const glm::vec3 a = box.min, c = box.max, corners[] = {a, {a.x, 0, c.z}, c, {c.x, 0, a.z}};
    for (int i = 0; i < 4; ++i) AddLine(mesh, corners[i], corners[(i + 1) % 4], 0.5f, Rgb(0x00C000));
    auto& renderer = Host().Create<MeshRenderer>();
    renderer.mesh = std::make_shared<Mesh>(std::move(mesh));
    renderer.castsShadow = false;
    renderer.Host().SetLocalPosition({0, 2, 0});
}

}  // namespace Orvex
