#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Beside a button: a click shows or hides something else.
class ToggleVisibilityButton : public Component {
public:
    enum class ToggleType { On, Off, Toggle };
    ToggleType Type = ToggleType::Toggle;
    Ref<Node> Target;

    void OnEnable() override {
        if (auto* button = Host().Get<Button>())
            button->Clicked.Add(*this, &ToggleVisibilityButton::ButtonPressed);
    }
    void ButtonPressed() {
        if (Target)
            Target->SetActive(Type == ToggleType::Toggle ? !Target->Active() : Type == ToggleType::On);
    }
};

}  // namespace Orvex
