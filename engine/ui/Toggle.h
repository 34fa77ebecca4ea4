#pragma once

#include "engine/ui/Control.h"

namespace Engine {

class Toggle : public Control {
public:
    const char* Kind() const override { return "toggle"; }
    HandlerList<bool> Changed;

    bool IsOn() const { return _on; }
    void SetOn(bool on);
    void SetOnWithoutNotify(bool on) { _on = on; }
    // Something between off and on, from 0 to 1, for a box; without it, what it is.
    void LookOn(std::optional<float> share) { _share = share; }

    void OnClick(const Touch&) override;
    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override;
    void OnDisable() override;

protected:
    float Reserved() const override;

private:
    bool _on = false;
    std::optional<float> _share;
    float _shown = -1;  // glides from 0 to 1; below 0 before it is first seen
};

// Of the toggles on this node's children, at any depth, one is on.
class ToggleGroup : public Element {
public:
    void SetAllowsNone(bool allows) { _allowsNone = allows; }
    bool AllowsNone() const { return _allowsNone; }
    void TurnOffOthers(const Toggle& on);

private:
    bool _allowsNone = false;
};

class Slider : public Control {
public:
    const char* Kind() const override { return "slider"; }
    HandlerList<float> Changed;

    void SetRange(float min, float max, bool wholeNumbers = false);
    float Min() const { return _min; }
    float Max() const { return _max; }
    float Value() const { return _value; }
    void SetValue(float value);
    void SetValueWithoutNotify(float value);

    void Configure(const nlohmann::json& look) override;
    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch&) override;
    bool TakesDrag(const Touch& touch) const override;
    void OnDrag(const Touch& touch) override { Follow(touch); }
    bool BlocksTouches() const override { return true; }
    void Draw(Painter& painter) override;

private:
    void Follow(const Touch& touch);
    float _min = 0, _max = 1, _value = 0;
    bool _whole = false, _grabbed = false;
};

}  // namespace Engine
