/*
 * Slides a panel between its place and one height below, and hides it once it is out. OnJoin adds
 * the canvas group through which OnCreate and Slide switch touches, so it has to run before them.
 */
#pragma once

#include "engine/ui/Tweens.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Its part "panel" comes in from below, and can be touched only while it is there.
class SlideInPanel : public Component {
public:
    HandlerList<> Slid;  // in or out

    bool IsIn() const { return _in; }
    void Slide(bool in) {
        if (std::exchange(_in, in) == in) return;
        _group->SetInteractable(in);
        _group->SetBlocksTouches(in);
        // Asked before Show: only a hidden panel is put below first, while one caught halfway
        // turns round from where it stands.
        const bool isAway = !_panel->Host().Active();
        _panel->Show();
        const glm::vec2 away(0, -_panel->Transform().Height());
        if (isAway) _panel->Transform().SetAnchoredPosition(away);
        _move.Kill();
        _move = MoveAnchored(*_panel, in ? glm::vec2(0) : away, 0.2f);
        if (!in) _move.OnComplete([this] { _panel->Hide(); });
        // Runs as the move begins, not when it ends.
        Slid.Run();
    }

    void OnJoin() override { _group = Host().Add<CanvasGroup>(); }
    void OnCreate() override {
        _group->SetInteractable(false);
        _group->SetBlocksTouches(false);
        _panel->Hide();
    }

protected:
    Slot<Element> _panel{this, "panel"};

private:
    Ref<CanvasGroup> _group;
    Tween _move;
    bool _in = false;
};

}  // namespace Orvex
