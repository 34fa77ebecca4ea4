#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A wheel of values, one of which is chosen. It turns with the finger, runs on, and comes to rest on a value.
class TimeScrollView : public Control {
public:
    // One text for each; after the last comes the first again if it wraps.
    void SetValues(std::vector<std::string> values, bool wraps = true);
    int Index() const;
    void SetPositionAtIndex(int index);
    void SnapToPosition();
    HandlerList<> Changed;

    void OnCreate() override;
    void OnUpdate() override;
    glm::vec2 Measure(float width) override;
    bool BlocksTouches() const override { return true; }
    bool TakesDrag(const Touch&) const override { return true; }
    void OnDragBegin(const Touch&) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { _dragging = false; }
    bool OnWheel(glm::vec2 turns) override;

private:
    static constexpr int kRows = 5;  // in sight
    static constexpr float kPitch = 84;

    int Nearest() const;
    void Turn(float position);

    std::array<Ref<Label>, kRows + 1> _rows;
    std::vector<std::string> _values;
    Tween _snap;
    float _position = 0, _speed = 0;  // in rows, and rows a second
    int _index = 0;
    bool _wraps = true, _dragging = false;
};

// An hour, a minute, and a half of the day where the language counts only to twelve.
class TimeScrollerController : public Component {
public:
    int Hours() const;  // 1 to 12
    int MilitaryHour() const;
    int Minutes() const { return _minutes->Index(); }
    std::string AMPM() const { return MilitaryHour() < 12 ? "am" : "pm"; }
    void SetTime(int hour, int minute, bool am);
    void ForceSnap();
    // "<b>5:09 am"
    std::string GetTimeText() const;
    HandlerList<> Changed;

    void OnCreate() override;

private:
    Slot<TimeScrollView> _hours{this, "hours"}, _minutes{this, "minutes"}, _halves{this, "halves"};
};

}  // namespace Orvex
