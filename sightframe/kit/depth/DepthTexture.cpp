/*
 * Keeps the latest values as floats in memory and, once asked for, as a texture. Update fills the
 * floats and marks them new; At reads the floats, and OnCard uploads them if they are new, so
 * several updates between two calls cost one upload. Before the first Update, At gives 0 and
 * OnCard a null pointer.
 */
#include "sightframe/kit/depth/DepthTexture.h"

#include "engine/render/Texture.h"

namespace Sightframe {

void DepthTexture::Update(std::span<const float> disparities, glm::ivec2 size, const Rect& part,
                          const std::function<float(float)>& depthConversion) {
    const bool isWhole = part.IsEmpty();
    const glm::ivec2 corner = isWhole ? glm::ivec2(0) : glm::ivec2(part.Min());
    _size = isWhole ? size : glm::ivec2(part.Size());
    _values.clear();
    _values.reserve(size_t(_size.x) * size_t(_size.y));
    // Rows are taken from the last to the first, which puts the bottom one first: 1 2 above 3 4 is
    // kept as 3 4 1 2.
    for (int y = corner.y + _size.y - 1; y >= corner.y; --y)
        for (int x = corner.x; x < corner.x + _size.x; ++x) {
            const bool isThere = x >= 0 && y >= 0 && x < size.x && y < size.y;
            const float value = isThere ? disparities[size_t(y) * size_t(size.x) + size_t(x)] : 0;
            _values.push_back(isThere && depthConversion ? depthConversion(value) : value);
        }
    _isNew = true;
}

float DepthTexture::At(glm::vec2 point) const {
    if (_values.empty()) return 0;
    const glm::vec2 last = glm::vec2(_size) - 1.f;
    // Values lie in the middle of their cells, hence the half: with a width of 4, 0.5 falls at
    // 1.5, halfway between values 1 and 2.
    const glm::vec2 at = glm::clamp(point * glm::vec2(_size) - 0.5f, glm::vec2(0), last);
    const glm::ivec2 low(at), high = glm::min(low + 1, glm::ivec2(last));
    const glm::vec2 share = at - glm::vec2(low);
    const auto value = [this](int x, int y) { return _values[size_t(y) * size_t(_size.x) + size_t(x)]; };
    return glm::mix(glm::mix(value(low.x, low.y), value(high.x, low.y), share.x),
                    glm::mix(value(low.x, high.y), value(high.x, high.y), share.x), share.y);
}

const std::shared_ptr<Texture>& DepthTexture::OnCard() {
    if (!std::exchange(_isNew, false)) return _texture;
    // A texture of the right size is filled again, so pointers given out earlier show the new
    // values too, until the size changes.
    if (!_texture || _texture->Size() != _size)
        _texture = std::make_shared<Texture>(Texture::Data::Float, _size);
    _texture->SetData({reinterpret_cast<const uint8_t*>(_values.data()), _values.size() * sizeof(float)});
    return _texture;
}

}  // namespace Sightframe
