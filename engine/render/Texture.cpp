/*
 * Keeps a picture in memory and brings it to the card on demand. Constructors, SetImage() and
 * SetData() change memory and leave the upload to Id(). A target gets its buffers at the first
 * call of Framebuffer() or SampledFramebuffer(); what is drawn with several samples reaches the
 * texture, and so Read(), after Resolve(). Pixels of pictures are plain in memory but multiplied
 * by alpha on the card, and Id() and Read() convert between the two.
 */
#include "engine/render/Texture.h"

#include "engine/render/Gl.h"

namespace Engine {

// _size is declared before _image, so it is read before the image is moved away.
Texture::Texture(Image image, Filter filter) : _size(image.size), _image(std::move(image)), _filter(filter) {}

Texture::Texture(Data data, glm::ivec2 size) : _size(size), _filter(Filter::Flat), _data(data) {}

void Texture::SetData(std::span<const uint8_t> bytes) {
    _image.pixels.assign(bytes.begin(), bytes.end());
    _changed = true;
}

void Texture::UploadData(bool isNew) {
    static constexpr struct {
        GLint inner;
        GLenum format, type;
        int bytes;
    } kFormats[] = {{GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1},
                    {GL_RG8, GL_RG, GL_UNSIGNED_BYTE, 2},
                    {GL_R32F, GL_RED, GL_FLOAT, 4}};
    // The table is indexed by Data and has to keep the order of that enum.
    const auto& format = kFormats[size_t(*_data)];
    // Fits the bytes to what the card will read, so that too few from SetData(), or none yet,
    // don't make it read past the end. 3 x 2 points of TwoBytes need 12.
    _image.pixels.resize(size_t(_size.x) * size_t(_size.y) * size_t(format.bytes));
    // Rows are packed tightly. With the usual alignment of 4, a row of three single bytes would be
    // taken for four, so this is set for the upload and put back after it.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (isNew)
        glTexImage2D(GL_TEXTURE_2D, 0, format.inner, _size.x, _size.y, 0, format.format, format.type,
                     _image.pixels.data());
    else
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, _size.x, _size.y, format.format, format.type,
                        _image.pixels.data());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

std::shared_ptr<Texture> Texture::CreateTarget(glm::ivec2 size, int samples) {
    // The default constructor is private, out of reach of make_shared.
    std::shared_ptr<Texture> texture(new Texture);
    texture->_size = glm::clamp(size, 1, Image::kMaxSide);
    texture->_target = true;
    texture->_samples = samples;
    return texture;
}

std::shared_ptr<Texture> Texture::Load(const std::filesystem::path& file, std::string& error) {
    std::optional<Image> image = Image::Load(file, error);
    return image ? std::make_shared<Texture>(std::move(*image)) : nullptr;
}

std::shared_ptr<Texture> Texture::Decode(std::span<const uint8_t> bytes, std::string& error) {
    std::optional<Image> image = Image::Decode(bytes, error);
    return image ? std::make_shared<Texture>(std::move(*image)) : nullptr;
}

void Texture::SetImage(Image image) {
    // The upload of an existing texture keeps its storage, which fits one size. Another size drops
    // the texture, and Id() then returns a new one, so its result shouldn't be kept.
    if (image.size != _size) _texture = {};
    _size = image.size;
    _image = std::move(image);
    _changed = true;
}

Image Texture::Read() const { return _target ? Read({0, 0}, _size) : _image; }

Image Texture::Read(glm::ivec2 corner, glm::ivec2 size) const {
    Image block(size);
    // A target without a framebuffer hasn't been drawn into, and its block stays as it was made.
    // Otherwise this reads the plain framebuffer and leaves it bound.
    if (_target && _framebuffer.IsAlive()) {
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer.Id());
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glReadPixels(corner.x, corner.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, block.pixels.data());
        // Divides by alpha again, rounded: 64 at alpha 128 gives (64 * 255 + 64) / 128 = 128. The
        // limit catches colours brighter than their alpha.
        for (size_t i = 0; i < block.pixels.size(); i += 4)
            if (int alpha = block.pixels[i + 3]; alpha && alpha < 255)
                for (size_t c = i; c < i + 3; ++c)
                    block.pixels[c] = uint8_t(std::min(255, (block.pixels[c] * 255 + alpha / 2) / alpha));
    } else if (!_target) {
        // Clips the block to the picture: from corner (-2, 0) with size (4, 4), columns 0 and 1
        // land in columns 2 and 3 of the block.
        glm::ivec2 low = glm::max(corner, 0), high = glm::min(corner + size, _size);
        for (int y = low.y; y < high.y && low.x < high.x; ++y)
            memcpy(block.At(low.x - corner.x, y - corner.y), _image.At(low.x, y), size_t(high.x - low.x) * 4);
    }
    return block;
}

void Texture::SetRepeats(bool repeats) {
    // The exchange stores the new value even when it returns here; a texture made later gets it
    // from Id().
    if (std::exchange(_repeats, repeats) == repeats || !_texture.IsAlive()) return;
    glBindTexture(GL_TEXTURE_2D, _texture.Id());
    ApplyRepeats();
}

void Texture::ApplyRepeats() {
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, _repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

// Binds the texture to the active unit when it has something to upload, but not when it is up to
// date, so callers have to bind it themselves.
uint32_t Texture::Id() {
    const bool isNew = !_texture.IsAlive();
    if (!isNew && !_changed) return _texture.Id();
    if (isNew) _texture = GpuHandle(GpuHandle::Kind::Texture);
    _changed = false;
    glBindTexture(GL_TEXTURE_2D, _texture.Id());
    const bool mipmaps = !_target && _filter == Filter::Smooth;
    if (isNew) {
        // OpenGL ES 3.0 can't blend 32-bit float texels, and a linear filter would make such a
        // texture unusable.
        const GLint near = _filter == Filter::Pixels || _data == Data::Float ? GL_NEAREST : GL_LINEAR;
        ApplyRepeats();
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : near);
    }
    if (_data) {
        UploadData(isNew);
        return _texture.Id();
    }
    // Colours are multiplied by alpha on the card, so that edges blend without a dark rim.
    std::vector<uint8_t> pixels = _image.pixels;
    // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255 = 100.
    for (size_t i = 0; i + 3 < pixels.size(); i += 4)
        if (int alpha = pixels[i + 3]; alpha < 255)
            for (size_t c = i; c < i + 3; ++c) pixels[c] = uint8_t((pixels[c] * alpha + 127) / 255);
    // A target has no pixels; null reserves the storage and leaves the contents open.
    const void* data = pixels.empty() ? nullptr : pixels.data();
    if (isNew)
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, _size.x, _size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, data);
    else
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, _size.x, _size.y, GL_RGBA, GL_UNSIGNED_BYTE, data);
    if (mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    return _texture.Id();
}

void Texture::CreateBuffers() {
    // Attaches to the framebuffer that is bound at the time, so it has to be called after the
    // right one is.
    auto depth = [this](int samples) {
        _depth = GpuHandle(GpuHandle::Kind::Renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, _depth.Id());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, _size.x, _size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth.Id());
    };
    uint32_t texture = Id();
    _framebuffer = GpuHandle(GpuHandle::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer.Id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    int samples = std::min(_samples, most);
    // One sample needs no second framebuffer, so the depth buffer goes to the plain one. With
    // more, the plain one has just the texture and the depth buffer joins the sampled one.
    if (samples <= 1) {
        depth(0);
        return;
    }
    _sampledFramebuffer = GpuHandle(GpuHandle::Kind::Framebuffer);
    _sampledColor = GpuHandle(GpuHandle::Kind::Renderbuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _sampledFramebuffer.Id());
    glBindRenderbuffer(GL_RENDERBUFFER, _sampledColor.Id());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, _size.x, _size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _sampledColor.Id());
    depth(samples);
}

uint32_t Texture::Framebuffer() {
    if (!_framebuffer.IsAlive()) CreateBuffers();
    return _framebuffer.Id();
}

uint32_t Texture::SampledFramebuffer() {
    // Has to come first, as it may create the sampled buffer that the next line asks for.
    uint32_t plain = Framebuffer();
    return _sampledFramebuffer.IsAlive() ? _sampledFramebuffer.Id() : plain;
}

void Texture::Resolve() {
    if (!_sampledFramebuffer.IsAlive()) return;
    // The scissor would cut the copy too. It stays off afterwards, and the framebuffer bindings
    // are changed as well.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _sampledFramebuffer.Id());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _framebuffer.Id());
    glBlitFramebuffer(0, 0, _size.x, _size.y, 0, 0, _size.x, _size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace Engine
