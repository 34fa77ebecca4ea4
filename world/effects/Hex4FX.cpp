/*
 * Recolours the renderers and graphics below a node. Others write the public fields; OnUpdate
 * compares them with what was shown last and, on a difference, derives each colour anew from the
 * one remembered at the start, so that changes don't pile up.
 */
#include "world/effects/Hex4FX.h"

#include "engine/render/MeshRenderer.h"
#include "engine/ui/Graphic.h"

namespace Orvex {

Color Hex4FX::Desaturated(const Color& color, float amount) {
    const float least = std::min({color.r, color.g, color.b}), most = std::max({color.r, color.g, color.b});
    // The mean of the weakest and strongest channel: (0.8, 0.4, 0.2) turns to a grey of 0.5. Alpha
    // moves towards 1 by the same amount.
    const float lightness = (least + most) / 2;
    return glm::mix(color, Color(lightness, lightness, lightness, 1), amount);
}

void Hex4FX::Initialize() {
    _initialized = true;
    for (Renderer* renderer : Host().GetAllInChildren<Renderer>(true))
        for (size_t range = 0; range < std::max<size_t>(renderer->MaterialCount(), 1); ++range) {
            Material& own = renderer->OwnMaterial(range);
            _materials.push_back({&own, own.Find("_Color") ? Color(own.Vector("_Color")) : kWhite});
        }
    for (Graphic* text : Host().GetAllInChildren<Graphic>(true)) _texts.push_back({text, text->GetColor()});
}

void Hex4FX::OnUpdate() {
    // The shown values start equal to the fields, so a model that nobody tints is never searched.
    if (_shownDesaturation == DesaturateAmount && _shownEmission == EmissionColor && _shownBase == BaseColor)
        return;
    if (!_initialized) Initialize();
    _shownDesaturation = DesaturateAmount, _shownEmission = EmissionColor, _shownBase = BaseColor;
    for (const Tinted& tinted : _materials) {
        Color color = Desaturated(tinted.color * BaseColor, DesaturateAmount);
        // The emission's alpha is its share: 0.25 of a red of 1 over 0.2 gives 0.4. The material
        // keeps its own alpha.
        color = Color(glm::mix(glm::vec3(color), glm::vec3(EmissionColor), EmissionColor.a), color.a);
        tinted.material->Set("_Color", color);
    }
    // Texts follow the desaturation only, not the base or emission colour.
    for (const TextDefaults& text : _texts)
        if (text.Reference) text.Reference->SetColor(Desaturated(text.TextColor, DesaturateAmount));
}

}  // namespace Orvex
