#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// A curtain while the player's eyes go from one place of the world to another. It leaves by itself.
class TotemLoadingUi : public Component {
public:
    static constexpr float kSeconds = 0.5f;  // before it begins to fade

    void SetText(std::string text) { _description->SetText(std::move(text)); }
    void Stay() { _leaving.Stop(); }  // until Hide
    void Hide();

    void OnJoin() override { Host().GetOrAdd<Canvas>().SetOrder(90); }
    void OnCreate() override { _leaving = Leave(); }

private:
    Task<> Leave();

    Slot<CanvasGroup> _root{this, "root"};
    Slot<Label> _description{this, "description"};
    Task<> _leaving;
};

}  // namespace Orvex
