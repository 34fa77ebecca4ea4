#pragma once

#include <cstdint>
#include <utility>

namespace Engine {

// Owns one object on the graphics card. Any thread may drop it: the context frees it with its next frame.
class GpuHandle {
public:
    enum class Kind : uint8_t { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

    GpuHandle() = default;
    explicit GpuHandle(Kind kind);
    GpuHandle(Kind kind, uint32_t id);
    GpuHandle(GpuHandle&& other) noexcept { *this = std::move(other); }
    GpuHandle& operator=(GpuHandle&& other) noexcept {
        std::swap(_id, other._id);
        std::swap(_context, other._context);
        std::swap(_kind, other._kind);
        return *this;
    }
    ~GpuHandle();

    uint32_t Id() const { return _id; }
    // False before creation, and once the context it was made in is gone.
    bool IsAlive() const;
    static bool HasContext();

private:
    uint32_t _id = 0, _context = 0;
    Kind _kind = Kind::Texture;
};

}  // namespace Engine
