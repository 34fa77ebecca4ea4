#pragma once

#include "engine/render/GpuHandle.h"
#include "engine/render/Image.h"

#include <memory>
#include <optional>

namespace Engine {

// A picture to draw with, or to draw into. Made and measured without a graphics context; it reaches the card
// when it is first drawn. Its top row is at v = 0.
class Texture {
public:
    // Flat is smooth too, but only near its own size: for pictures that change all the time.
    enum class Filter : uint8_t { Smooth, Flat, Pixels };

    explicit Texture(Image image, Filter filter = Filter::Smooth);
    // For shaders to read, the top row first: a byte or two for each point, as 0 to 1 in red and green, or a
    // float in red, which is not blended with its neighbours.
    enum class Data : uint8_t { Byte, TwoBytes, Float };
    Texture(Data data, glm::ivec2 size);
    void SetData(std::span<const uint8_t> bytes);
    // A target has a depth buffer; with more than one sample, 3D drawn into it has smooth edges.
    static std::shared_ptr<Texture> CreateTarget(glm::ivec2 size, int samples = 1);

    // Null when the picture is broken or missing; the reason is then in `error`.
    static std::shared_ptr<Texture> Load(const std::filesystem::path& file, std::string& error);
    static std::shared_ptr<Texture> Decode(std::span<const uint8_t> bytes, std::string& error);

    glm::ivec2 Size() const { return _size; }
    int Samples() const { return _samples; }
    // Beyond 0 to 1 the picture begins anew; else its edge goes on.
    void SetRepeats(bool repeats);

    void SetImage(Image image);
    // The pixels as they are now: for a target, what was drawn.
    Image Read() const;
    // One block of them; the part outside stays clear.
    Image Read(glm::ivec2 corner, glm::ivec2 size) const;

    // For those who draw.
    uint32_t Id();
    uint32_t Framebuffer();
    // The buffer with several samples, or the plain one.
    uint32_t SampledFramebuffer();
    // Brings what was drawn with several samples into the texture.
    void Resolve();

private:
    Texture() = default;
    void UploadData(bool isNew);
    void CreateBuffers();
    void ApplyRepeats();

    glm::ivec2 _size{0, 0};
    Image _image;
    Filter _filter = Filter::Smooth;
    std::optional<Data> _data;  // then the bytes are those of the image
    bool _target = false, _repeats = false, _changed = false;
    int _samples = 1;
    GpuHandle _texture, _framebuffer, _depth, _sampledFramebuffer, _sampledColor;
};

}  // namespace Engine
