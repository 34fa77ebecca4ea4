#pragma once

#include "engine/paint/TextLayout.h"
#include "engine/render/Renderer.h"

namespace Engine {

// A text or icons (`<sprite name="star">`) in the world, around the node's origin. It is read by who looks
// along the node's forward axis. Ten of the style's size make a unit.
class TextRenderer : public Renderer {
public:
    TextRenderer();

    void SetText(std::string_view text, const TextStyle& style = {.size = 10, .color = kWhite});
    const std::string& PlainText() const { return _layout.PlainText(); }
    // Over the colours of the text; costs little.
    void SetColor(const Color& color) { OwnMaterial().Set("_Color", color); }

protected:
    Mesh* Shape() const override { return &_mesh; }
    void Face(const Camera& camera) override;

private:
    TextLayout _layout;
    glm::vec2 _size{0};  // in the style's units, with room for outlines
    bool _drawn = true;
    mutable Mesh _mesh;
};

}  // namespace Engine
