#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/motion/Clip.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

class Ui;

// What takes part in the UI. Adding one gives its node a rectangle.
class Element : public Component, public AnimatedLook {
public:
    Element();
    ~Element() override;

    RectTransform& Transform() const { return *_rect; }
    void Show(bool shown = true) { Host().SetActive(shown); }
    void Hide() { Show(false); }
    // On top of its own opacity comes that of the groups above.
    void SetAlpha(float alpha) { _alpha = alpha; }
    float Alpha() const { return _alpha; }
    void AnimateAlpha(float alpha) override { SetAlpha(alpha); }

    // Names from the theme, each adding to those before it: "title", "card wide".
    void SetStyle(std::string_view names);
    virtual void SetStyle(const Style& style);
    // What a layout says beyond the style.
    virtual void Configure(const nlohmann::json&) {}
    // The style that it has by itself.
    virtual const char* Kind() const { return ""; }
    // Where its children belong.
    virtual Node& Content() { return Host(); }

    // The room its content wants, at most that wide.
    virtual glm::vec2 Measure(float /*width*/) { return {0, 0}; }
    // Around the pivot, y downwards: see RectTransform::PaintArea.
    virtual void Draw(Painter&) {}
    virtual void DrawAbove(Painter&) {}  // its children
    virtual float Opacity() const { return _alpha; }
    // Before this node and those below are drawn, also while it is disabled; false leaves them out.
    virtual bool Begin(float& /*alpha*/) const { return true; }

    void OnJoin() override;

protected:
    Ui& _ui;
    float _alpha = 1;

private:
    Ref<RectTransform> _rect;
};

}  // namespace Engine
