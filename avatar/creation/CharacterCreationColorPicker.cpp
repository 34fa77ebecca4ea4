/*
 * Turns touches on an upright track into a value from 0 to 1, and paints the track and its knob
 * from that value. Presses and drags both end in Follow, which runs Picked; Initialize sets the
 * value silently. Until there is a gradient, nothing is drawn or followed.
 */
#include "avatar/creation/CharacterCreationColorPicker.h"

namespace Orvex {

static constexpr float kKnob = 30, kHalfWidth = 18;

void CharacterCreationColorPicker::Initialize(const Gradient& colors, float startValue) {
    _colors = &colors;
    _value = std::clamp(startValue, 0.f, 1.f);
}

void CharacterCreationColorPicker::Follow(const Touch& touch) {
    if (!_colors) return;
    // Inset by the knob's radius, so that the knob stays inside the control at either end.
    const Rect track = Transform().Area().Inset(kKnob);
    if (track.height <= 0) return;
    // Here y grows upwards: a touch 50 above the foot of a track 200 high gives 0.25. Draw counts
    // y downwards and therefore takes the value off from the bottom.
    _value = std::clamp((Transform().ToLocal(touch.position).y - track.y) / track.height, 0.f, 1.f);
    Picked.Run(_value);
}

void CharacterCreationColorPicker::Draw(Painter& painter) {
    if (!_colors) return;
    const Rect track = Transform().PaintArea().Inset(kKnob);
    const float x = track.Center().x, bottom = track.y + track.height;
    painter.Rectangle({x - kHalfWidth - 6, track.y - kHalfWidth - 6, 2 * kHalfWidth + 12,
                       track.height + 2 * kHalfWidth + 12},
                      kWhite, kHalfWidth + 6);
    painter.Circle({x, bottom}, kHalfWidth, _colors->Evaluate(0));
    painter.Circle({x, track.y}, kHalfWidth, _colors->Evaluate(1));
    constexpr int kSteps = 24;
    for (int i = 0; i < kSteps; ++i) {
        const float from = float(i) / kSteps, to = float(i + 1) / kSteps;
        // A little longer than it needs to be, or the white shines through between two.
        painter.Gradient(
            {x - kHalfWidth, bottom - to * track.height, 2 * kHalfWidth, track.height / kSteps + 1},
            _colors->Evaluate(to), _colors->Evaluate(from));
    }
    const glm::vec2 knob{x, bottom - _value * track.height};
    painter.Shadow(Rect::Around(knob + glm::vec2(0, 4), glm::vec2(2 * kKnob)), {0, 0, 0, 0.25f}, 12, kKnob);
    painter.Circle(knob, kKnob, kWhite);
    painter.Circle(knob, kKnob - 7, _colors->Evaluate(_value));
}

}  // namespace Orvex
