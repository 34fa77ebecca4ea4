#pragma once

#include "engine/ui/Element.h"

namespace Engine {

// The top of a UI tree: as large as the screen, counted in units that fit all screens. One inside another
// takes its place like any element, and with an order of its own is drawn on its own turn.
class Canvas : public Element {
public:
    static constexpr glm::vec2 kReference{1080, 1920};

    // Higher ones lie in front; equal ones in the order of the tree.
    void SetOrder(int order) { _order = order; }
    int Order() const { return _order; }
    void SetReference(glm::vec2 size);
    // 0 keeps the reference's width, 1 its height, between them a mix. Without a match all of the reference
    // fits on the screen.
    void SetMatch(std::optional<float> match);
    // Pixels a unit.
    float ScaleFactor() const { return _scale; }
    // Left, top, right, bottom, in units.
    glm::vec4 SafeInsets() const;
    void SetTouchable(bool touchable) { _touchable = touchable; }
    bool IsTouchable() const { return _touchable && Enabled(); }

    bool IsRoot() const { return !Transform().Parent(); }
    // Drawn by itself, in the order of canvases, and not as a part of the canvas above.
    bool IsApart() const { return IsRoot() || _order != 0; }

    // Whether no group from there upwards hides it; multiplies `alpha` by the groups' opacity.
    static bool AllShow(const RectTransform* rect, float& alpha);

    void Solve();
    bool Begin(float& alpha) const override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Ui;
    void Paint(Painter& painter);

    int _order = 0;
    glm::vec2 _reference = kReference;
    std::optional<float> _match;
    float _scale = 1;
    bool _touchable = true, _painting = false;
};

// Holds for all elements below.
class CanvasGroup : public Element {
public:
    void SetInteractable(bool interactable) { _interactable = interactable; }
    bool Interactable() const { return _interactable; }
    void SetBlocksTouches(bool blocks) { _blocksTouches = blocks; }
    bool BlocksTouches() const { return _blocksTouches; }
    void SetIgnoresParents(bool ignores) { _ignoresParents = ignores; }
    bool IgnoresParents() const { return _ignoresParents; }
    // Whether those that count for the element say so: from itself upwards, as far as one that ignores its
    // parents.
    static bool AllAllow(const RectTransform* rect, bool (CanvasGroup::*what)() const);
    // All three: visible and usable, or neither.
    void SetShown(bool shown);

    bool Begin(float& alpha) const override;

private:
    bool _interactable = true, _blocksTouches = true, _ignoresParents = false;
};

}  // namespace Engine
