/*
 * Holds one table of sprites by name, filled with the icons on its first use, where a lookup marks
 * what it finds as asked for and adding a known name overwrites its entry in place.
 */
#include "engine/paint/Sprite.h"

#include "engine/paint/Icons.h"
#include "engine/render/Texture.h"

namespace Engine {

namespace {

std::map<std::string, Sprite, std::less<>>& Sprites() {
    static std::map<std::string, Sprite, std::less<>> sprites = [] {
        std::map<std::string, Sprite, std::less<>> icons;
        for (const Icon& icon : AllIcons()) icons[std::string(icon.name)].icon = &icon;
        return icons;
    }();
    return sprites;
}

}  // namespace

glm::vec2 Sprite::Size() const { return texture ? glm::vec2(texture->Size()) * uv.Size() : glm::vec2(64); }

const Sprite* FindSprite(std::string_view name) {
    auto found = Sprites().find(name);
    if (found == Sprites().end()) return nullptr;
    found->second.asked = true;
    return &found->second;
}

const Sprite& AddSprite(std::string name, Sprite sprite) {
    // The new sprite's `asked` replaces the old mark too.
    return Sprites()[std::move(name)] = std::move(sprite);
}

}  // namespace Engine
