/*
 * Draws and runs a switch, a group that keeps its switches exclusive, and a slider. A click
 * reaches SetOn, which has the nearest group turn the others off through their own SetOn before it
 * tells its own listeners. The slider turns a press or drag into a value in Follow, and SetValue
 * reports it only if it differs after rounding and clamping.
 */
#include "engine/ui/Toggle.h"

#include <nlohmann/json.hpp>

namespace Engine {

namespace {
constexpr glm::vec2 kSwitch{112, 64};
constexpr float kKnob = 28;  // radius of a slider's
}  // namespace

void Toggle::SetOn(bool on) {
    if (on == _on) return;
    _on = on;
    // Turning the others off runs their handlers, which may destroy this toggle; after that, none
    // of its members may be touched.
    const Ref<Toggle> self = this;
    if (auto* group = on ? Host().GetInParents<ToggleGroup>() : nullptr) group->TurnOffOthers(*this);
    if (!self) return;
    PlaySound(on ? _style.sound : _style.soundOff);
    Changed.Run(on);
}
void Toggle::OnClick(const Touch&) {
    auto* group = _on ? Host().GetInParents<ToggleGroup>() : nullptr;
    // In a group, a click on the toggle that is on does nothing unless the group allows none.
    if (!group || group->AllowsNone()) SetOn(!_on);
}
float Toggle::Reserved() const { return _style.boxed ? 0 : kSwitch.x + _style.spacing; }

void Toggle::OnDisable() {
    Control::OnDisable();
    // The next Draw then starts at the current state instead of gliding to it.
    _shown = -1;
}

void Toggle::Draw(Painter& painter) {
    if (_shown < 0) _shown = _on ? 1 : 0;
    Approach(_shown, _on ? 1 : 0, 25);
    if (_style.boxed) {
        Color fill = _style.fill;
        const Color& accent = _style.accent;
        // Without a fill, the accent at zero alpha stands for off, so the mix changes only the
        // alpha.
        const Color off = fill.a > 0 ? fill : Color(glm::vec3(accent), 0);
        _style.fill = glm::mix(off, accent, _share.value_or(_on));
        Control::Draw(painter);
        // Control::Draw paints from the style, so the mix was put there; left in, it would be the
        // off colour of the next frame.
        _style.fill = fill;
        return;
    }
    Rect area = ContentArea();
    area.width -= Reserved();
    DrawContent(painter, area);
    Rect track{ContentArea().Max().x - kSwitch.x, area.Center().y - kSwitch.y / 2, kSwitch.x, kSwitch.y};
    painter.Rectangle(track, glm::mix(_style.fill, _style.accent, _shown), kSwitch.y / 2);
    float radius = kSwitch.y / 2;
    // The knob travels 112 - 64 = 48: its centre is 32 from the left when off and 80 when on.
    glm::vec2 knob(track.x + radius + (kSwitch.x - 2 * radius) * _shown, track.Center().y);
    painter.Circle(knob, radius - 6, kWhite);
}

void ToggleGroup::TurnOffOthers(const Toggle& on) {
    const auto all = Host().GetAllInChildren<Toggle>(true);
    // Handlers may destroy toggles during the loop, so it holds references and checks each.
    // Toggles whose nearest group is another one are left alone.
    for (auto& toggle : std::vector<Ref<Toggle>>(all.begin(), all.end()))
        if (toggle && toggle.Get() != &on && toggle->Host().GetInParents<ToggleGroup>() == this)
            toggle->SetOn(false);
}

void Slider::SetRange(float min, float max, bool wholeNumbers) {
    _min = min;
    // std::clamp needs min <= max.
    _max = std::max(min, max);
    _whole = wholeNumbers;
    SetValueWithoutNotify(_value);
}
void Slider::SetValueWithoutNotify(float value) {
    _value = std::clamp(_whole ? std::round(value) : value, _min, _max);
}
void Slider::SetValue(float value) {
    float before = _value;
    SetValueWithoutNotify(value);
    if (_value != before) Changed.Run(_value);
}
void Slider::Configure(const nlohmann::json& look) {
    SetRange(look.value("min", _min), look.value("max", _max), look.value("whole", _whole));
}
bool Slider::TakesDrag(const Touch& touch) const {
    // A mostly vertical drag is left to others, such as a list around the slider.
    return std::abs(touch.Moved().x) >= std::abs(touch.Moved().y);
}
void Slider::OnPress(const Touch& touch) {
    if (!std::exchange(_grabbed, true)) PlaySound(_style.sound);
    Follow(touch);
}
void Slider::OnRelease(const Touch&) {
    if (std::exchange(_grabbed, false)) PlaySound(_style.soundOff);
}
void Slider::Follow(const Touch& touch) {
    // The inset keeps the whole knob inside. At 50 of 200, a range from 0 to 10 gives 2.5, or 3 in
    // whole numbers.
    Rect area = ContentArea().Inset(kKnob);
    if (area.width > 0)
        SetValue(_min + (_max - _min) * (Transform().ToLocal(touch.position).x - area.x) / area.width);
}
void Slider::Draw(Painter& painter) {
    Rect area = ContentArea().Inset(kKnob);
    float y = area.Center().y, part = _max > _min ? (_value - _min) / (_max - _min) : 0;
    glm::vec2 knob(area.x + area.width * part, y);
    painter.Rectangle({area.x - 6, y - 6, area.width + 12, 12}, _style.fill, 6);
    painter.Rectangle({area.x - 6, y - 6, knob.x - area.x + 6, 12}, _style.accent, 6);
    painter.Shadow(Rect::Around(knob + glm::vec2(0, 4), glm::vec2(2 * kKnob)), {0, 0, 0, 0.25f}, 12, kKnob);
    painter.Circle(knob, kKnob, kWhite);
    painter.Circle(knob, IsPressed() ? kKnob * 0.6f : kKnob * 0.45f, _style.accent);
}

}  // namespace Engine
