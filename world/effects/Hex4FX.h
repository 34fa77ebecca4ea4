#pragma once

#include "engine/core/Node.h"
#include "engine/render/Color.h"

namespace Engine {
class Graphic;
class Material;
}  // namespace Engine

namespace Orvex {

// Tints a model and everything below it, without touching others of its kind: whoever previews something
// writes the colours, and the next frame shows them. What is added later is left out.
class Hex4FX : public Component {
public:
    float DesaturateAmount = 0;  // 1 is grey
    Color EmissionColor = kClear, BaseColor = kWhite;

    void OnUpdate() override;
    // Its lightness, opaque, at 1.
    static Color Desaturated(const Color& color, float amount);

private:
    void Initialize();

    struct Tinted {
        Material* material;  // the renderer's own
        Color color;
    };
    struct TextDefaults {
        Ref<Graphic> Reference;
        Color TextColor;
    };
    std::vector<Tinted> _materials;
    std::vector<TextDefaults> _texts;
    float _shownDesaturation = 0;
    Color _shownEmission = kClear, _shownBase = kWhite;
    bool _initialized = false;
};

}  // namespace Orvex
