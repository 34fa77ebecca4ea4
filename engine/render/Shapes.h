#pragma once

#include "engine/render/Mesh.h"

#include <span>

// Ready meshes. All but the sphere have hard edges.
namespace Engine::Shapes {

Mesh Box(const glm::vec3& size);  // around the origin
Mesh Plane(glm::vec2 size);       // faces up, around the origin
Mesh Quad(glm::vec2 size);        // upright around the origin, seen by who looks along the forward axis
Mesh Sphere(float radius, int sides = 24);

// Turns a profile (distance from the axis, height) about the vertical; it runs upwards on the outside. The
// sides come out round, or as flat faces. The first corner lies at x > 0, z = 0.
Mesh Turned(std::span<const glm::vec2> profile, int sides, bool round = true);
// These stand on the ground.
Mesh Cylinder(float radius, float height, int sides = 24);
Mesh Cone(float radius, float height, int sides = 24, bool round = true);
Mesh HexPrism(float radius, float height);

// Raises an outline (x, z) to the height; flat for none. An outline that is not convex needs the triangles of
// its face, three indices each.
Mesh FromPolygon(std::span<const glm::vec2> outline, float height = 0, std::span<const uint32_t> face = {});

}  // namespace Engine::Shapes
