#pragma once

#include "engine/ui/Control.h"

namespace Engine {
struct Sprite;
}

namespace Orvex {

// A button whose looks while pressed or switched off are those of everything on it.
class ButtonWithChildren : public Button {
public:
    enum class Transition { ColorTint, SpriteSwap, Animation };
    enum State { Normal, Highlighted, Pressed, Selected, Disabled, States };

    Transition transition = Transition::ColorTint;
    std::array<const Sprite*, States> sprites{};  // for all pictures on it; null: their own
    std::array<std::string, States> triggers{"Normal", "Highlighted", "Pressed", "Selected",
                                             "Disabled"};  // for all animators on it

    State CurrentState() const;

    void OnPointerEnter(const Touch&) override { _pointedAt = true; }
    void OnPointerExit(const Touch&) override { _pointedAt = false; }
    void OnUpdate() override;
    bool Begin(float& alpha) const override;
    float Opacity() const override { return Alpha(); }
    void DrawAbove(Painter& painter) override;

private:
    void Show(State state);

    State _shown = Normal;
    bool _pointedAt = false;
};

}  // namespace Orvex
