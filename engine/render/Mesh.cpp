/*
 * Builds, measures and uploads triangle lists. A revision count links the lists to what was
 * derived from them: Changed raises it and drops the cached bounds, and the next Bind sees the
 * difference and sends everything to the GPU again. Add calls Changed itself; RecalculateNormals
 * and Paint do not, so on a mesh already drawn their caller must.
 */
#include "engine/render/Mesh.h"

#include "engine/render/Gl.h"

#include <glm/gtc/packing.hpp>

#include <cstddef>

namespace Engine {

namespace {

struct Vertex {
    glm::vec3 position;
    uint32_t normal, color;
    glm::vec2 uv, uv2;
    Mesh::Bond bond;
};

}  // namespace

// Only the lists are copied. The copy gets its own number and starts without GPU handles or cached
// bounds, so the two never share a buffer.
Mesh::Mesh(const Mesh& other)
    : vertices(other.vertices),
      normals(other.normals),
      colors(other.colors),
      uv(other.uv),
      uv2(other.uv2),
      bonds(other.bonds),
      triangles(other.triangles),
      rangeStarts(other.rangeStarts) {}

void Mesh::Changed() {
    ++_revision;
    _bounds.reset();
}

Mesh& Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), glm::vec3(0));
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        // The cross product is as long as twice the triangle's area, so large triangles sway a
        // shared corner's normal more.
        glm::vec3 normal = glm::cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
        for (uint32_t corner : {a, b, c}) normals[corner] += normal;
    }
    for (glm::vec3& normal : normals) {
        float length = glm::length(normal);
        normal = length > 0 ? normal / length : glm::vec3(0, 1, 0);
    }
    return *this;
}

const Bounds& Mesh::GetBounds() const {
    if (!_bounds) {
        _bounds.emplace();
        for (const glm::vec3& vertex : vertices) _bounds->Add(vertex);
    }
    return *_bounds;
}

Mesh& Mesh::Paint(const Color& color) {
    colors.assign(vertices.size(), color);
    return *this;
}

Mesh& Mesh::Add(const Mesh& other, const glm::mat4& transform) {
    const size_t first = vertices.size(), firstTriangle = triangles.size();
    auto append = [&](auto& to, const auto& from, auto none) {
        if (to.empty() && from.empty()) return;
        // A list that only one side has is filled with the default: 4 vertices without colours
        // plus 3 with them give 4 white ones, then the 3.
        to.resize(first, none);
        to.insert(to.end(), from.begin(), from.end());
        to.resize(first + other.vertices.size(), none);
    };
    append(vertices, other.vertices, glm::vec3(0));
    append(normals, other.normals, glm::vec3(0, 1, 0));
    append(colors, other.colors, kWhite);
    append(uv, other.uv, glm::vec2(0));
    append(uv2, other.uv2, glm::vec2(0));
    append(bonds, other.bonds, Bond());
    for (uint32_t index : other.triangles) triangles.push_back(uint32_t(first + index));
    if (transform != glm::mat4(1)) {
        // The inverse transpose keeps normals at right angles to the surface under uneven scaling;
        // it needs a transform that can be inverted.
        const glm::mat3 linear(transform), turn = glm::transpose(glm::inverse(linear));
        for (size_t i = first; i < vertices.size(); ++i)
            vertices[i] = glm::vec3(transform * glm::vec4(vertices[i], 1));
        for (size_t i = first; i < normals.size(); ++i) normals[i] = glm::normalize(turn * normals[i]);
        // A mirroring transform turns the corners' order round, so two are swapped to keep the
        // fronts clockwise.
        if (glm::determinant(linear) < 0)
            for (size_t i = firstTriangle; i + 2 < triangles.size(); i += 3)
                std::swap(triangles[i + 1], triangles[i + 2]);
    }
    Changed();
    return *this;
}

// With starts 6 and 12 and 18 indices in all, index 1 gives first 6, count 6, and index 2 gives
// first 12, count 6. The index must be below RangeCount.
Mesh::Range Mesh::RangeAt(size_t index) const {
    uint32_t first = index ? rangeStarts[index - 1] : 0;
    uint32_t end = index < rangeStarts.size() ? rangeStarts[index] : uint32_t(triangles.size());
    return {first, end - first};
}

std::optional<Mesh::Hit> Mesh::HitTest(const Ray& ray) const {
    std::optional<Hit> nearest;
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const glm::vec3& a = vertices[triangles[i]];
        glm::vec3 ab = vertices[triangles[i + 1]] - a, ac = vertices[triangles[i + 2]] - a;
        glm::vec3 p = glm::cross(ray.direction, ac), from = ray.origin - a, q = glm::cross(from, ab);
        float area = glm::dot(ab, p);
        // Zero when the ray runs parallel to the triangle's plane or the triangle has no area.
        if (area == 0) continue;
        float u = glm::dot(from, p) / area, v = glm::dot(ray.direction, q) / area;
        float distance = glm::dot(ac, q) / area;
        // u and v say how far along ab and ac the hit lies; outside the triangle one is negative
        // or they sum to more than 1. Distance counts in lengths of the ray's direction.
        if (u < 0 || v < 0 || u + v > 1 || distance < 0 || (nearest && distance >= nearest->distance))
            continue;
        nearest = Hit{distance, glm::normalize(glm::cross(ab, ac))};
    }
    return nearest;
}

void Mesh::Bind() {
    bool fresh = !_array.IsAlive();
    if (fresh) {
        _array = GpuHandle(GpuHandle::Kind::VertexArray);
        _vertexBuffer = GpuHandle(GpuHandle::Kind::Buffer);
        _indexBuffer = GpuHandle(GpuHandle::Kind::Buffer);
    }
    glBindVertexArray(_array.Id());
    // Both counts start at 0, so a mesh that was never uploaded is known by its dead handle, not
    // by them.
    if (!fresh && _uploaded == _revision) return;
    _uploaded = _revision;

    static std::vector<Vertex> packed;
    packed.resize(vertices.size());
    auto or_ = [](const auto& list, size_t i, auto none) { return i < list.size() ? list[i] : none; };
    for (size_t i = 0; i < vertices.size(); ++i)
        packed[i] = {.position = vertices[i],
                     .normal = glm::packSnorm3x10_1x2(glm::vec4(or_(normals, i, glm::vec3(0, 1, 0)), 0)),
                     .color = PackColor(or_(colors, i, kWhite)),
                     .uv = or_(uv, i, glm::vec2(0)),
                     .uv2 = or_(uv2, i, glm::vec2(0)),
                     .bond = or_(bonds, i, Bond())};
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    glBufferData(GL_ARRAY_BUFFER, packed.size() * sizeof(Vertex), packed.data(), GL_STATIC_DRAW);
    // The vertex array remembers this binding, which is why it had to be bound first.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, triangles.size() * sizeof(uint32_t), triangles.data(),
                 GL_STATIC_DRAW);
    auto attribute = [](int place, int count, GLenum type, size_t offset) {
        glEnableVertexAttribArray(place);
        // Normals and colours are scaled to -1..1 and 0..1; a bond's bytes arrive as whole numbers
        // from 0 to 255.
        glVertexAttribPointer(place, count, type, type != GL_FLOAT && place != 7, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    attribute(1, 4, GL_INT_2_10_10_10_REV, offsetof(Vertex, normal));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    // Four floats take in uv2 as well, which lies right behind uv.
    attribute(3, 4, GL_FLOAT, offsetof(Vertex, uv));
    attribute(7, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, bond));
}

}  // namespace Engine
