#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

enum class BadgeState { Open, Locked, Assigned, Unpurchased };

// A place on the banner. A badge can be dragged to another one.
class BannerEditorBadgeUI : public Button {
public:
    HandlerList<glm::vec2> Dropped;  // on the screen

    // `level`: from which on a locked one opens.
    void Show(BadgeState state, const std::string& badge, int level);
    using Button::Show;
    BadgeState State() const { return _state; }
    int Level() const { return _level; }

    bool TakesDrag(const Touch&) const override { return _state == BadgeState::Assigned; }
    void OnDragBegin(const Touch&) override { _from = Transform().AnchoredPosition(); }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

private:
    BadgeState _state = BadgeState::Open;
    int _level = 0;
    glm::vec2 _from{0};
};

}  // namespace Orvex
