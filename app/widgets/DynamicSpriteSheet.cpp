/*
 * Divides a square texture into equal cells and lends them out as sprites. The constructor fills
 * the list of free cells, GetSprite takes from its end and ReturnSprite puts back. The image in
 * memory holds the pixels of all cells: a new picture is copied into it, and then the whole of it
 * goes to the texture.
 */
#include "app/widgets/DynamicSpriteSheet.h"

namespace Orvex {

DynamicSpriteSheet::DynamicSpriteSheet(int texturePixelSize, int spritePixelSize)
    : _image(glm::ivec2(texturePixelSize)), _texture(std::make_shared<Texture>(_image)) {
    const float cell = float(spritePixelSize) / float(texturePixelSize);
    // Only whole cells count: 100 pixels with cells of 32 give 3 a side and leave 4 unused.
    for (int x = 0; x + spritePixelSize <= texturePixelSize; x += spritePixelSize)
        for (int y = 0; y + spritePixelSize <= texturePixelSize; y += spritePixelSize)
            _availableSprites.push_back(
                {.texture = _texture,
                 .uv = {float(x) / float(texturePixelSize), float(y) / float(texturePixelSize), cell, cell}});
}

std::optional<Sprite> DynamicSpriteSheet::GetSprite() {
    if (_availableSprites.empty()) return std::nullopt;
    Sprite sprite = std::move(_availableSprites.back());
    _availableSprites.pop_back();
    return sprite;
}

std::optional<Sprite> DynamicSpriteSheet::GetSprite(const Texture& renderTexture) {
    auto sprite = GetSprite();
    if (!sprite) return std::nullopt;
    const Image drawn = renderTexture.Read();
    // Back from texture coordinates to pixels; rounding makes up for what the division lost.
    const glm::ivec2 corner(glm::round(sprite->uv.Min() * glm::vec2(_image.size)));
    // The smaller of both sizes, so that a larger target doesn't spill into the next cells.
    const glm::ivec2 size =
        glm::min(drawn.size, glm::ivec2(glm::round(sprite->uv.Size() * glm::vec2(_image.size))));
    for (int y = 0; y < size.y; ++y)
        std::memcpy(_image.At(corner.x, corner.y + y), drawn.At(0, y), size_t(size.x) * 4);
    _texture->SetImage(_image);
    return sprite;
}

void DynamicSpriteSheet::ReturnSprite(const Sprite& sprite) {
    // A cell returned twice would be lent to two takers at once, so one that is already free is
    // passed over, as is a sprite from another texture.
    const bool known = std::any_of(_availableSprites.begin(), _availableSprites.end(),
                                   [&](const Sprite& free) { return free.uv == sprite.uv; });
    if (sprite.texture == _texture && !known) _availableSprites.push_back(sprite);
}

}  // namespace Orvex
