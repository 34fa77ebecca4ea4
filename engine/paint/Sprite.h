#pragma once

#include "engine/render/Color.h"
#include "engine/render/Rect.h"

#include <memory>
#include <string>
#include <string_view>

namespace Engine {

class Texture;
struct Icon;

// What an image shows: a part of a texture, or an icon.
struct Sprite {
    std::shared_ptr<Texture> texture;
    const Icon* icon = nullptr;
    // The part of the texture, from 0 to 1.
    Rect uv{0, 0, 1, 1};
    // Widths of the frame that keeps its size when the sprite is stretched: left, top, right, bottom; in
    // pixels of the texture.
    glm::vec4 border{0, 0, 0, 0};
    // Somebody looked for it by its name. Those that cost much to make wait for that.
    mutable bool asked = false;

    explicit operator bool() const { return texture || icon; }
    // Width and height as they are in the texture; icons are square.
    glm::vec2 Size() const;
};

// Sprites by name, as texts and layouts call them. Every icon is there under its own name. Null when unknown.
const Sprite* FindSprite(std::string_view name);
// A sprite called by number has it as its name. Replacing one keeps pointers to it valid.
const Sprite& AddSprite(std::string name, Sprite sprite);

}  // namespace Engine
