#pragma once

#include "engine/text/DateTime.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A leaf of the calendar, to choose a day from.
class DatePicker : public Component {
public:
    HandlerList<DateTime> Changed;  // by the player

    // Shows the month of the chosen day. One outside is none.
    void SetRange(DateTime first, DateTime last, std::optional<DateTime> chosen = {});
    const std::optional<DateTime>& Chosen() const { return _chosen; }

    void OnCreate() override;

private:
    void ShowMonth();
    void Turn(int months);

    Slot<Button> _earlierButton{this, "earlierButton"}, _laterButton{this, "laterButton"};
    Slot<Label> _title{this, "title"};
    Slot<Grid> _days{this, "days"};
    DateTime _first{}, _last{};
    std::optional<DateTime> _chosen;
    std::chrono::year_month _month{};
};

}  // namespace Orvex
