/*
 * Draws wheels of values and joins three of them into a time of day. A wheel's state is _position,
 * counted in rows; dragging, the mouse wheel, running on and snapping all change it through Turn,
 * which lays out the labels and runs Changed when another value comes to the middle. Index derives
 * the chosen value from that position. TimeScrollerController fills the wheels to suit the culture
 * and translates between their indices and hours.
 */
#include "world/hud/TimeScrollView.h"

#include "engine/text/Format.h"

namespace Orvex {

void TimeScrollView::OnCreate() {
    Transform().SetClips(true);
    // One label more than the rows in sight: between two values, a part of a row shows at both
    // edges.
    for (Ref<Label>& row : _rows) {
        row = Host().Create<Label>();
        row->SetStyle("heading center");
        row->Transform().SetIgnoresLayout(true);
        row->Transform().Place("fill top");
        row->Transform().SetHeight(kPitch);
    }
    Turn(_position);
}

glm::vec2 TimeScrollView::Measure(float) { return {150, kPitch * kRows}; }

void TimeScrollView::SetValues(std::vector<std::string> values, bool wraps) {
    _values = std::move(values);
    _wraps = wraps;
    Turn(_position);
}

// Of the row in the middle.
int TimeScrollView::Nearest() const { return int(std::lround(_position)); }

// The position of a wrapping wheel may be negative or beyond the count. With 24 values, row -1
// gives (-1 + 24) % 24 = 23; the second % brings rows from 0 up back into range.
int TimeScrollView::Index() const {
    const int count = int(_values.size());
    return count ? ((Nearest() % count) + count) % count : 0;
}

void TimeScrollView::SetPositionAtIndex(int index) {
    _snap.Kill();
    _speed = 0;
    Turn(float(index));
}

// Index stays as it is while this runs, for it already rounds to the same row. A snap under way is
// left to finish.
void TimeScrollView::SnapToPosition() {
    _speed = 0;
    if (_position == float(Nearest()) || _snap.Running()) return;
    _snap = Animate(*this, _position, float(Nearest()), 0.25f, [this](float position) { Turn(position); });
    _snap.SetEase(Ease::InOutQuad).SetUnscaled();
}

void TimeScrollView::Turn(float position) {
    const int count = int(_values.size());
    _position = _wraps ? position : glm::clamp(position, 0.f, float(std::max(count - 1, 0)));
    // Values may be set before OnCreate has made the labels. The position is kept, and OnCreate
    // turns to it.
    if (!_rows[0]) return;
    const int first = int(std::floor(_position)) - kRows / 2;
    for (int i = 0; i <= kRows; ++i) {
        const int row = first + i;
        Label& label = *_rows[size_t(i)];
        const bool isThere = count > 0 && (_wraps || (row >= 0 && row < count));
        label.Show(isThere);
        if (!isThere) continue;
        label.SetText(_values[size_t(((row % count) + count) % count)]);
        label.SetAlpha(row == Nearest() ? 1 : 0.4f);
        // At position 3.4 the labels hold rows 1 to 6. Row 1 lies at +33.6, partly above the top,
        // row 3 at -134.4, near the middle slot at -168.
        label.Transform().SetAnchoredPosition({0, -kPitch * (float(row) - _position + float(kRows / 2))});
    }
    // Compares the old index with the new one, so going from 2.4 to 2.6 runs Changed and going on
    // to 3.4 doesn't.
    if (std::exchange(_index, Index()) != Index()) Changed.Run();
}

void TimeScrollView::OnDragBegin(const Touch&) {
    _snap.Kill();
    _dragging = true;
    _speed = 0;
}
void TimeScrollView::OnDrag(const Touch& touch) {
    // Divided by the canvas scale and the pitch, so that the rows keep up with the finger: at
    // scale 2, 168 pixels are one row.
    const float rows = touch.Delta().y / Host().GetInParents<Canvas>()->ScaleFactor() / kPitch;
    Turn(_position + rows);
    const float frame = std::max(Loop().clock.realDelta, 0.001f);
    _speed = glm::mix(_speed, rows / frame, 0.5f);
}
bool TimeScrollView::OnWheel(glm::vec2 turns) {
    // Rounded up, so that a turn of 0.2 still moves one row.
    SetPositionAtIndex(Nearest() - int(std::copysign(std::ceil(std::abs(turns.y)), turns.y)));
    return true;
}

// Runs on until it is slow enough to snap.
void TimeScrollView::OnUpdate() {
    if (_dragging || _snap.Running()) return;
    constexpr float kSlow = 1.2f;
    // A wheel at rest ends here too, and SnapToPosition finds nothing to do.
    if (std::abs(_speed) < kSlow) return SnapToPosition();
    const float delta = Loop().clock.realDelta;
    Turn(_position + _speed * delta);
    // A frame of 0.1 s leaves 70% of the speed. Without the lower bound, one longer than a third
    // of a second would turn the wheel back.
    _speed *= std::max(1 - 3 * delta, 0.f);
}

static std::vector<std::string> Numbers(int from, int count, std::string_view format) {
    std::vector<std::string> texts;
    for (int i = 0; i < count; ++i) texts.push_back(Format(format, from + i));
    return texts;
}

void TimeScrollerController::OnCreate() {
    const bool hasHalves = Culture::Current().shortTime.find("tt") != std::string_view::npos;
    std::vector<std::string> hours = Numbers(0, hasHalves ? 12 : 24, "{0}");
    if (hasHalves) hours[0] = "12";
    _hours->SetValues(std::move(hours));
    _minutes->SetValues(Numbers(0, 60, "{0:00}"));
    // Without halves this wheel stays empty. Its Index is then 0, and MilitaryHour adds nothing to
    // the 24 hours.
    if (hasHalves) _halves->SetValues({"am", "pm"}, false);
    _halves->Show(hasHalves);
    for (TimeScrollView* wheel : {_hours.Get(), _minutes.Get(), _halves.Get()})
        wheel->Changed.Add(*this, [this] { Changed.Run(); });
}

int TimeScrollerController::Hours() const {
    const int hour = _hours->Index() % 12;
    return hour == 0 ? 12 : hour;
}
int TimeScrollerController::MilitaryHour() const { return _hours->Index() + 12 * _halves->Index(); }

void TimeScrollerController::SetTime(int hour, int minute, bool am) {
    // 12 am becomes 0 and 5 pm becomes 17, which a wheel of twelve wraps to its row 5.
    _hours->SetPositionAtIndex(hour % 12 + (am ? 0 : 12));
    _minutes->SetPositionAtIndex(minute);
    _halves->SetPositionAtIndex(am ? 0 : 1);
}
void TimeScrollerController::ForceSnap() {
    for (TimeScrollView* wheel : {_hours.Get(), _minutes.Get(), _halves.Get()}) wheel->SnapToPosition();
}

std::string TimeScrollerController::GetTimeText() const {
    return Format("<b>{0}:{1:00} {2}", Hours(), Minutes(), AMPM());
}

}  // namespace Orvex
