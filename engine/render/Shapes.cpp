/*
 * Builds meshes in memory out of flat faces. Boxes, planes, quads and the walls of raised outlines
 * go through AddQuad(), which adds the normal and the picture coordinates; round bodies are
 * profiles that Turned() sweeps about the vertical axis, without picture coordinates. Faces added
 * this way share no corners, so neighbours can keep different normals. The clockwise order of the
 * corners decides which side is the front, and the helpers rely on it.
 */
#include "engine/render/Shapes.h"

#include <glm/gtc/constants.hpp>

namespace Engine::Shapes {

namespace {

constexpr glm::vec3 kUp{0, 1, 0};

// Corners clockwise as seen from the front.
void AddFace(Mesh& mesh, std::initializer_list<glm::vec3> corners, std::initializer_list<glm::vec3> normals) {
    auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), corners);
    mesh.normals.insert(mesh.normals.end(), normals);
    // A fan around the first corner: four corners give (0, 1, 2) and (0, 2, 3), counted from
    // `first`. This holds for convex faces.
    for (uint32_t corner = 2; corner < corners.size(); ++corner)
        mesh.triangles.insert(mesh.triangles.end(), {first, first + corner - 1, first + corner});
}

// The normal comes from a, b and c, which mustn't lie on one line. Seen from the front, a is the
// lower left corner and gets v = 1, because a picture's top row is at v = 0.
void AddQuad(Mesh& mesh, const glm::vec3& a, const glm::vec3& b, const glm::vec3& c, const glm::vec3& d) {
    glm::vec3 normal = glm::normalize(glm::cross(b - a, c - a));
    AddFace(mesh, {a, b, c, d}, {normal, normal, normal, normal});
    mesh.uv.insert(mesh.uv.end(), {{0, 1}, {0, 0}, {1, 0}, {1, 1}});
}

}  // namespace

Mesh Box(const glm::vec3& size) {
    Mesh mesh;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-0.5f, 0.5f}) {
            glm::vec3 out(0), u(0), v(0);
            out[axis] = side * size[axis];
            int next = (axis + 1) % 3, last = (axis + 2) % 3;
            u[next] = size[next] * 0.5f;
            v[last] = size[last] * 0.5f;
            // u, v and the positive axis follow each other in a cycle, so the opposite side needs
            // them swapped; otherwise it would face inwards.
            if (side < 0) std::swap(u, v);
            AddQuad(mesh, out - u - v, out + u - v, out + u + v, out - u + v);
        }
    return mesh;
}

Mesh Plane(glm::vec2 size) {
    glm::vec3 x(size.x / 2, 0, 0), z(0, 0, size.y / 2);
    Mesh mesh;
    AddQuad(mesh, -x - z, z - x, x + z, x - z);
    return mesh;
}

Mesh Quad(glm::vec2 size) {
    glm::vec3 x(size.x / 2, 0, 0), y(0, size.y / 2, 0);
    Mesh mesh;
    AddQuad(mesh, -x - y, y - x, x + y, x - y);
    return mesh;
}

// The outward normal of a profile's step is (along.y, -along.x): a wall going up, (0, 1), gives
// (1, 0), straight out, and a base going out, (1, 0), gives (0, -1), down. A profile that ran
// downwards on the outside would be inside out, and two equal points in a row have no direction.
Mesh Turned(std::span<const glm::vec2> profile, int sides, bool round) {
    Mesh mesh;
    const float step = glm::two_pi<float>() / float(sides);
    auto around = [&](float side, float radius, float height) {
        return glm::vec3(std::cos(side * step) * radius, height, std::sin(side * step) * radius);
    };
    for (size_t i = 1; i < profile.size(); ++i) {
        glm::vec2 low = profile[i - 1], high = profile[i], along = glm::normalize(high - low);
        for (int side = 0; side < sides; ++side) {
            float s = float(side);
            glm::vec3 a = around(s, low.x, low.y), b = around(s, high.x, high.y),
                      c = around(s + 1, high.x, high.y), d = around(s + 1, low.x, low.y);
            // Flat sides take the direction of their middle for both edges; round ones take that
            // of each edge, which their neighbour shares.
            glm::vec3 left = around(round ? s : s + 0.5f, along.y, -along.x),
                      right = around(round ? s + 1 : s + 0.5f, along.y, -along.x);
            // On the axis two corners fall together, so a triangle is enough.
            if (low.x == 0)
                AddFace(mesh, {a, b, c}, {left, left, right});
            else if (high.x == 0)
                AddFace(mesh, {a, b, d}, {left, left, right});
            else
                AddFace(mesh, {a, b, c, d}, {left, left, right, right});
        }
    }
    return mesh;
}

Mesh Sphere(float radius, int sides) {
    // The poles are written as exact zeros, since Turned() compares with 0 and a computed sine of
    // pi may miss it. 24 sides make 12 bands of 15 degrees.
    std::vector<glm::vec2> profile{{0, -radius}};
    const int rings = std::max(sides / 2, 2);
    for (int ring = 1; ring < rings; ++ring) {
        float angle = glm::pi<float>() * float(ring) / float(rings);
        profile.emplace_back(std::sin(angle) * radius, -std::cos(angle) * radius);
    }
    profile.emplace_back(0, radius);
    Mesh mesh = Turned(profile, sides);
    // Turned() gives a whole band one slope; the direction from the centre makes the shading run
    // smoothly across bands.
    for (size_t i = 0; i < mesh.vertices.size(); ++i) mesh.normals[i] = mesh.vertices[i] / radius;
    return mesh;
}

Mesh Cylinder(float radius, float height, int sides) {
    return Turned({{{0, 0}, {radius, 0}, {radius, height}, {0, height}}}, sides);
}

Mesh Cone(float radius, float height, int sides, bool round) {
    return Turned({{{0, 0}, {radius, 0}, {0, height}}}, sides, round);
}

// The radius reaches to the corners; the flat sides are nearer, at about 0.87 of it.
Mesh HexPrism(float radius, float height) {
    return Turned({{{0, 0}, {radius, 0}, {radius, height}, {0, height}}}, 6, false);
}

Mesh FromPolygon(std::span<const glm::vec2> outline, float height, std::span<const uint32_t> face) {
    Mesh mesh;
    const auto count = uint32_t(outline.size());
    // Above zero where the corners run clockwise as seen from above.
    auto turn = [](glm::vec2 a, glm::vec2 b, glm::vec2 c) {
        return (b.y - a.y) * (c.x - a.x) - (b.x - a.x) * (c.y - a.y);
    };
    for (glm::vec2 point : outline) mesh.vertices.emplace_back(point.x, height, point.y);
    mesh.normals.assign(count, kUp);
    mesh.triangles.assign(face.begin(), face.end());
    if (face.empty())
        for (uint32_t i = 2; i < count; ++i) mesh.triangles.insert(mesh.triangles.end(), {0, i - 1, i});
    // Triangles may come in either order: (0, 0), (1, 0), (0, 1) gives a turn of -1, so its last
    // two corners are swapped to face up.
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        uint32_t* corner = &mesh.triangles[i];
        if (turn(outline[corner[0]], outline[corner[1]], outline[corner[2]]) < 0)
            std::swap(corner[1], corner[2]);
    }
    if (height == 0) return mesh;
    float area = 0;
    // The sum is twice the signed area and tells which way the outline runs, even if it isn't
    // convex. The walls need the edges against the clock to face outwards.
    for (uint32_t i = 0; i < count; ++i) area += turn({0, 0}, outline[i], outline[(i + 1) % count]);
    // The top face needs entries as well, so that those added by AddQuad() line up with the walls'
    // vertices.
    mesh.uv.resize(count);
    for (uint32_t i = 0; i < count; ++i) {
        glm::vec2 from = outline[i], to = outline[(i + 1) % count];
        if (area > 0) std::swap(from, to);
        AddQuad(mesh, {from.x, 0, from.y}, {from.x, height, from.y}, {to.x, height, to.y}, {to.x, 0, to.y});
    }
    return mesh;
}

}  // namespace Engine::Shapes
