#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// For developers: what a date is in epoch seconds, and how many days lie between it and today.
class DateTimeTest : public Component {
public:
    void OnCreate() override;

private:
    void Show();
    Slot<Dropdown> _year{this, "year"}, _month{this, "month"}, _day{this, "day"};
    Slot<Label> _dateTimeEpoch{this, "dateTimeEpoch"}, _currentEpoch{this, "currentEpoch"};
    Slot<Label> _totalDays{this, "totalDays"};
};

}  // namespace Orvex
