/*
 * Paints a sheep from simple shapes, posed by a few numbers that change over time. TolkaToggle
 * starts one jump and two endless tasks that animate _blink and _wag, OnUpdate lets _gaze follow
 * the touches, and Draw only reads the results.
 */
#include "app/startup/Tolka2DController.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/math/Random.h"

namespace Orvex {

// The inner maximum keeps the range valid if maxWait is set below 0.25.
float Tolka2DController::RandomFloat() const { return OrvRandom::Range(0.25f, std::max(maxWait, 0.25f)); }

void Tolka2DController::TolkaToggle(bool state) {
    // Stopped in either case, so switching on twice doesn't leave two loops of a kind.
    _blinking.Stop();
    _wagging.Stop();
    if (!state) return;
    // The sine rises from 0 to 1 and returns, so the sheep lands by itself.
    Animate(*this, 0.6f, [this](float t) { _jump = std::sin(t * 3.1416f); }).SetEase(Ease::OutQuad);
    _blinking = Repeat(&Tolka2DController::_blink, 1);
    // With a maxWait of 4, blinks wait 0.25 to 4 seconds and wags 0.75 to 12.
    _wagging = Repeat(&Tolka2DController::_wag, 3);
}

Task<> Tolka2DController::Repeat(float Tolka2DController::*movement, float factor) {
    for (;;) {
        co_await Seconds(RandomFloat() * factor);
        Animate(*this, 0.2f, [this, movement](float t) {
            this->*movement = t;
        }).SetLoops(2, Engine::Loop::Yoyo);
    }
}

void Tolka2DController::OnUpdate() {
    if (!followsTouches) return;
    for (const Touch& touch : _ui.input->Touches()) {
        const glm::vec2 way = touch.position - Transform().WorldArea().Center();
        // Full deflection comes at a distance of 200; at 100 it is half. The vertical sign flips
        // because the painter counts downwards.
        _target = glm::vec2(way.x, -way.y) / std::max(glm::length(way), 200.f);
    }
    _gaze += (_target - _gaze) * (1 - std::exp(-6 * Loop().clock.realDelta));
}

void Tolka2DController::Draw(Painter& painter) {
    const Rect area = Transform().PaintArea();
    const auto scope = painter.Save();
    painter.Translate(area.Center() + glm::vec2(0, 10 - 40 * _jump));
    // The smaller ratio fits the 320 by 300 drawing into the area undistorted.
    painter.Scale(glm::vec2(std::min(area.width / 320, area.height / 300)));
    const Color wool = Rgb(0xFFFDF6), shade = Rgb(0xE4DDCD), face = Rgb(0x4A3F47), cheek = Rgb(0xE79A9A);

    // Counters the lift above, so the shadow stays down while the body jumps.
    const float ground = 118 + 40 * _jump;
    painter.Shadow({-80, ground, 160, 12}, {0, 0, 0, 0.25f}, 18, 6);
    for (float x : {-52.f, -20.f, 22.f, 54.f}) painter.Line({x, 70}, {x, 116}, 20, face);
    painter.Circle({-104 - 12 * _wag, 4 - 10 * _wag}, 22, shade);
    const glm::vec3 curls[] = {{-70, 10, 46}, {-40, -38, 46}, {8, -50, 48},  {54, -32, 44}, {74, 14, 44},
                               {40, 48, 46},  {-8, 56, 48},   {-52, 46, 44}, {0, 4, 66}};
    // All the shades come before the wool, or one curl's shade would cover its neighbour.
    for (const auto& curl : curls) painter.Circle({curl.x, curl.y + 6}, curl.z, shade);
    for (const auto& curl : curls) painter.Circle({curl.x, curl.y}, curl.z - 4, wool);

    // The face is placed relative to the head, and the pupils shift by another 5, which makes the
    // look stronger than the turn.
    const glm::vec2 head = glm::vec2(62, -34) + _gaze * 10.f;
    for (float side : {-1.f, 1.f})
        painter.Line(head + glm::vec2(34 * side, -14), head + glm::vec2(62 * side, -4), 22, face);
    painter.Rectangle(Rect::Around(head + glm::vec2(0, 6), {84, 104}), face, 42);
    for (float x : {-22.f, 0.f, 22.f}) painter.Circle(head + glm::vec2(x, -44), 20, wool);
    for (float side : {-1.f, 1.f}) {
        const glm::vec2 eye = head + glm::vec2(18 * side, -4);
        // Half the eye's height, from 14 when open to 1 when shut. At a blink of 0.6 it is 6.2, so
        // the pupil of radius 6 vanishes just before it would stick out.
        const float open = 13 * (1 - _blink) + 1;
        painter.Rectangle(Rect::Around(eye, {26, 2 * open}), kWhite, std::min(open, 13.f));
        if (_blink < 0.6f) painter.Circle(eye + _gaze * 5.f, 6, kBlack);
        painter.Circle(head + glm::vec2(26 * side, 22), 7, cheek);
    }
    painter.Arc(head + glm::vec2(0, 24), 12, 4, 110, 140, kWhite);
}

}  // namespace Orvex
