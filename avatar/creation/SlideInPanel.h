/*
 * Slides a panel between its place and 900 below it, and lets a canvas group on its own node
 * switch touches on and off. OnJoin makes that group and must run before OnCreate, which uses it;
 * a class that overrides either has to call the base.
 */
#pragma once

#include "engine/ui/Tweens.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Comes in from below, and can be touched only while it is there.
class SlideInPanel : public Component {
public:
    bool IsIn() const { return _in; }
    void Slide(bool in) {
        // Asking for the present state changes nothing, so a move under way isn't started again.
        if (std::exchange(_in, in) == in) return;
        _group->SetInteractable(in);
        _group->SetBlocksTouches(in);
        _panel->Show();
        // A slide out that is still running would otherwise hide the panel after it was called
        // back in.
        _move.Kill();
        _move = MoveAnchored(*_panel, {0, in ? 0 : -kDistance}, 0.2f);
        if (!in) _move.OnComplete([this] { _panel->Hide(); });
    }

    void OnJoin() override { _group = Host().Add<CanvasGroup>(); }
    void OnCreate() override {
        _group->SetInteractable(false);
        _group->SetBlocksTouches(false);
        _panel->Transform().SetAnchoredPosition({0, -kDistance});
        _panel->Hide();
    }

protected:
    Slot<Element> _panel{this, "panel"};

private:
    static constexpr float kDistance = 900;
    Ref<CanvasGroup> _group;
    Tween _move;
    bool _in = false;
};

}  // namespace Orvex
