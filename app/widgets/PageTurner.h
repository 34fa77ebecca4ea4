#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Turns pages sideways with the finger, beside a scroll view on its node or around several. Each page is the
// toggle of a tab: `_scroll->Host().Add<PageTurner>().SetTabs(*_tabs);`
class PageTurner : public Control {
public:
    void SetTabs(ToggleGroup& tabs) { _tabs = tabs; }

    bool TakesDrag(const Touch& touch) const override;
    void OnDragBegin(const Touch&) override { _slide.Kill(); }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    bool BlocksTouches() const override { return true; }
    void Draw(Painter&) override {}
    void DrawAbove(Painter&) override {}

private:
    // Null at the ends.
    Toggle* Next(bool toTheRight) const;
    void Shift(float x);
    // The tabs go along.
    void Lead(float x);

    Ref<ToggleGroup> _tabs;
    Tween _slide;
    float _shift = 0;
};

}  // namespace Orvex
