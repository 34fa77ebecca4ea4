#pragma once

#include <span>

#include "engine/render/Mesh.h"

namespace Orvex {

// Appends flat bands along lines to a mesh, `radius` to either side and beyond both ends. Those with a middle
// colour fade from it to their edges; the others can have round ends.
class Ribbon {
public:
    Ribbon(Mesh& mesh, const Color& edge, std::optional<Color> middle = {})
        : _mesh(mesh), _edge(edge), _middle(middle) {}

    bool round = false;

    // Points lie in a plane and apart from each other; fewer than two draw nothing.
    void Add(std::span<const glm::vec3> points, float radius);

private:
    // Across the line, seen along it: its left, its middle and its right.
    struct Row {
        uint32_t left, middle, right;
    };
    uint32_t Vertex(const glm::vec3& at, const Color& color);
    Row AddRow(const glm::vec3& left, const glm::vec3& middle, const glm::vec3& right);
    void Triangle(uint32_t a, uint32_t b, uint32_t c) {
        _mesh.triangles.insert(_mesh.triangles.end(), {a, b, c});
    }
    void Join(const Row& from, const Row& to);
    void AddCap(const glm::vec3& at, const glm::vec3& out, uint32_t left, uint32_t right);
    Row Bend(const Row& from, const glm::vec3& before, const glm::vec3& at, const glm::vec3& after,
             float radius);

    Mesh& _mesh;
    const Color _edge;
    const std::optional<Color> _middle;
};

// Without points where a line goes straight on.
std::vector<glm::vec3> CleanupLines(std::span<const glm::vec3> points);

// The outlines of triangles that belong together, but for what lies on the edge of their tile, from 0 to 1.
// Closed ones end with their first point.
std::vector<std::vector<glm::vec3>> OutlinesOf(std::span<const glm::vec3> points,
                                               std::span<const uint32_t> triangles);

}  // namespace Orvex
