/*
 * A control that keeps the finger that pressed it and the link highlighted for it, so that the
 * highlight can move while the finger does.
 */
#pragma once

#include "engine/ui/Control.h"

namespace Orvex {

// A text whose <link="https://..."> parts can be tapped.
class TextLinkSupport : public Control {
public:
    const char* Kind() const override { return "label"; }
    bool DoesColorChangeOnHover = true;
    Color HoverColor = Rgb(0x3C78FF);

    bool IsLinkHighlighted() const { return !_highlighted.empty(); }

    // OnLateUpdate follows just the touch with this id, whatever other touches there are.
    void OnPress(const Touch& touch) override { _finger = touch.id; }
    void OnClick(const Touch& touch) override;
    void OnLateUpdate() override;
    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override { Graphic::Draw(painter); }

private:
    void Highlight(std::string_view link);
    std::string _highlighted;
    int _finger = 0;
};

}  // namespace Orvex
