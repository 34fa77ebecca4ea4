#pragma once

#include "engine/render/Bounds.h"
#include "engine/render/Color.h"
#include "engine/render/GpuHandle.h"

#include <glm/vec2.hpp>

#include <atomic>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// Numbers things in the order they are made; a copy, and what is assigned to, gets a new number.
struct SerialNumber {
    SerialNumber() : value(++last) {}
    SerialNumber(const SerialNumber&) : SerialNumber() {}
    SerialNumber& operator=(const SerialNumber&) {
        value = ++last;
        return *this;
    }
    uint32_t value;

private:
    static inline std::atomic<uint32_t> last = 0;
};

// Triangles in space. Seen from their front, their corners run clockwise. Lists other than the vertices and
// the triangles may be left empty.
class Mesh {
public:
    Mesh() = default;
    Mesh(Mesh&&) = default;
    Mesh(const Mesh& other);
    Mesh& operator=(Mesh&&) = default;
    // From an .obj file, of which each material becomes a range. Null when it is broken or missing; the
    // reason is then in `error`.
    static std::shared_ptr<Mesh> Load(const std::filesystem::path& file, std::string& error);

    std::vector<glm::vec3> vertices, normals;
    std::vector<Color> colors;
    std::vector<glm::vec2> uv, uv2;
    // For a PosedRenderer: the one or two joints that hold a vertex, and the share of the second.
    struct Bond {
        uint8_t first = 0, second = 0, share = 0, unused = 0;
    };
    std::vector<Bond> bonds;
    std::vector<uint32_t> triangles;
    // Where in `triangles` a further range begins. Each range can have a material of its own.
    std::vector<uint32_t> rangeStarts;

    // To be called when the lists were edited after the mesh was first drawn or measured.
    void Changed();

    // Smooth where triangles share corners.
    Mesh& RecalculateNormals();
    const Bounds& GetBounds() const;
    // Gives every vertex that colour.
    Mesh& Paint(const Color& color);
    // Appends the other's triangles, all to the last range.
    Mesh& Add(const Mesh& other, const glm::mat4& transform = glm::mat4(1));

    struct Range {
        uint32_t first, count;
    };
    size_t RangeCount() const { return rangeStarts.size() + 1; }
    Range RangeAt(size_t index) const;

    struct Hit {
        float distance;
        glm::vec3 normal;
    };
    // The nearest triangle, from either side.
    std::optional<Hit> HitTest(const Ray& ray) const;

    // For those who draw.
    uint32_t Number() const { return _number.value; }
    uint32_t Revision() const { return _revision; }
    void Bind();

private:
    SerialNumber _number;
    uint32_t _revision = 0, _uploaded = 0;
    mutable std::optional<Bounds> _bounds;
    GpuHandle _array, _vertexBuffer, _indexBuffer;
};

}  // namespace Engine
