/*
 * Fits root canvases to the screen, paints canvases, and lets groups fade or lock what lies below
 * them. Solve sets the scale by which SafeInsets later divides. While Paint runs, _painting is
 * raised so that Begin lets a canvas with its own turn through; at other times the canvas above
 * skips it.
 */
#include "engine/ui/Canvas.h"

#include "engine/paint/Painter.h"
#include "engine/ui/Ui.h"

namespace Engine {

void Canvas::OnEnable() { _ui.canvases.push_back(this); }
void Canvas::OnDisable() { std::erase(_ui.canvases, this); }

void Canvas::SetReference(glm::vec2 size) {
    _reference = size;
    Transform().Invalidate();
}
void Canvas::SetMatch(std::optional<float> match) {
    _match = match;
    Transform().Invalidate();
}

glm::vec4 Canvas::SafeInsets() const {
    if (auto* parent = Transform().Parent())
        if (auto* outer = parent->Host().GetInParents<Canvas>()) return outer->SafeInsets();
    return _ui.SafeInsets() / _scale;
}

void Canvas::Solve() {
    RectTransform& rect = Transform();
    if (!IsRoot() || !rect._dirty) return;
    const glm::vec2 screen = _ui.ScreenSize(), ratio = glm::max(screen, glm::vec2(1)) / _reference;
    // A screen of 1080x2400 against 1080x1920 has the ratios 1 and 1.25: the scale is 1 without a
    // match, 1.25 with a match of 1 and about 1.12 with 0.5.
    _scale =
        _match ? std::pow(ratio.x, 1 - *_match) * std::pow(ratio.y, *_match) : std::min(ratio.x, ratio.y);
    Host().SetLocalScale({_scale, _scale, 1});
    rect.Put(screen / _scale, screen * rect._pivot);
}

bool Canvas::Begin(float&) const { return Enabled() && (_painting || !IsApart()); }

bool Canvas::AllShow(const RectTransform* rect, float& alpha) {
    if (!rect) return true;
    if (!AllShow(rect->Parent(), alpha)) return false;
    for (Element* element : rect->Elements()) {
        auto* canvas = dynamic_cast<Canvas*>(element);
        // A canvas is asked only whether it is enabled, as Begin would refuse one that is apart
        // and not being painted now.
        if (canvas ? !canvas->Enabled() : !element->Begin(alpha)) return false;
    }
    return true;
}

void Canvas::Paint(Painter& painter) {
    float alpha = 1;
    if (!AllShow(Transform().Parent(), alpha)) return;
    _painting = true;
    const glm::mat4& world = Host().World();
    auto scope = painter.Save();
    painter.Translate({0, _ui.ScreenSize().y});
    // Flips y on both sides, since the painter counts it downwards and the world upwards.
    painter.Transform({{world[0].x, -world[0].y}, {-world[1].x, world[1].y}, {world[3].x, -world[3].y}});
    Transform().Paint(painter, alpha);
    _painting = false;
}

bool CanvasGroup::AllAllow(const RectTransform* rect, bool (CanvasGroup::*what)() const) {
    for (; rect; rect = rect->Parent())
        for (Element* element : rect->Elements())
            if (auto* group = dynamic_cast<CanvasGroup*>(element); group && group->Enabled()) {
                if (!(group->*what)()) return false;
                // Comes after the group's own answer, which counts even when it ignores its
                // parents.
                if (group->IgnoresParents()) return true;
            }
    return true;
}

void CanvasGroup::SetShown(bool shown) {
    SetAlpha(shown ? 1 : 0);
    _interactable = _blocksTouches = shown;
}

bool CanvasGroup::Begin(float& alpha) const {
    if (Enabled()) alpha = _ignoresParents ? _alpha : alpha * _alpha;
    return true;
}

}  // namespace Engine
