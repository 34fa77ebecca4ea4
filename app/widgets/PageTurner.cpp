/*
 * Moves a page with the finger and blends the looks of the tabs in step. On release it either
 * slides back or runs out, switches the tab and brings the page in from the other side. Next finds
 * the neighbouring tab for each of these steps, and _shift carries the offset between them.
 */
#include "app/widgets/PageTurner.h"

namespace Orvex {

Toggle* PageTurner::Next(bool toTheRight) const {
    Toggle* before = nullptr;
    for (const auto& child : _tabs->Host().Children()) {
        auto* tab = child->Get<Toggle>();
        if (!tab || !tab->CanBeUsed()) continue;
        // Going right, the answer is the first usable tab after the one that is on; going left,
        // the last usable one before it.
        if (toTheRight && before && before->IsOn()) return tab;
        if (!toTheRight && tab->IsOn()) return before;
        before = tab;
    }
    return nullptr;
}

bool PageTurner::TakesDrag(const Touch& touch) const {
    const glm::vec2 moved = touch.Moved();
    return _tabs && std::abs(moved.x) > std::abs(moved.y) && (Next(true) || Next(false));
}

void PageTurner::Shift(float x) {
    _shift = x;
    Transform().SetAnchoredPosition({x, 0});
}

void PageTurner::Lead(float x) {
    Shift(x);
    const Toggle* next = Next(x < 0);
    const float share = std::min(std::abs(x) / Transform().Width(), 1.f);
    for (const Node* child : _tabs->Host().Children())
        if (auto* tab = child->Get<Toggle>()) {
            tab->LookOn(std::nullopt);
            // At a shift of a quarter width the next tab looks 0.25 on and the present one 0.75.
            if (x != 0 && next) tab->LookOn(tab == next ? share : tab->IsOn() ? 1 - share : 0);
        }
}

void PageTurner::OnDrag(const Touch& touch) {
    const float by = touch.Delta().x / std::max(Host().WorldScale().x, 1e-6f);
    // With no neighbour on that side the page follows at only 0.3 of the finger's way.
    Lead(_shift + (Next(_shift + by < 0) ? by : by * 0.3f));
}

void PageTurner::OnDragEnd(const Touch& touch) {
    constexpr double kFlick = 0.3;  // seconds
    const auto lead = [this](float x) { Lead(x); };
    const float width = Transform().Width(), side = _shift < 0 ? -1.f : 1.f;
    const bool isFlick = Loop().clock.realTime - touch.since < kFlick;
    Ref<Toggle> next = Next(side < 0);
    // A flick needs 5% of the width, a slower drag 25%: 50 or 250 units at a width of 1000.
    if (touch.isCancelled || !next || std::abs(_shift) < width * (isFlick ? 0.05f : 0.25f)) {
        _slide = Animate(*this, _shift, 0.f, 0.2f, lead).SetEase(Ease::OutCubic);
        return;
    }
    _slide = Animate(*this, _shift, side * width, 0.12f, lead).OnComplete([this, next, side, width] {
        Lead(0);
        if (next) next->SetOn(true);
        Shift(-side * width);
        _slide =
            Animate(*this, -side * width, 0.f, 0.2f, [this](float x) { Shift(x); }).SetEase(Ease::OutCubic);
    });
}

}  // namespace Orvex
