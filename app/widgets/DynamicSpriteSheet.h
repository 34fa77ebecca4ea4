#pragma once

#include "engine/paint/Sprite.h"
#include "engine/render/Texture.h"

namespace Orvex {

// Many small pictures made at run time, in one texture. Whoever takes a cell gives it back.
class DynamicSpriteSheet {
public:
    DynamicSpriteSheet(int texturePixelSize, int spritePixelSize);

    // With what was drawn into the target, which is as large as a cell; none when the sheet is full.
    std::optional<Sprite> GetSprite(const Texture& renderTexture);
    std::optional<Sprite> GetSprite();
    void ReturnSprite(const Sprite& sprite);

private:
    Image _image;
    std::shared_ptr<Texture> _texture;
    std::vector<Sprite> _availableSprites;
};

}  // namespace Orvex
