/*
 * Shows one month as a grid of buttons, of which those within the range can be chosen. SetRange
 * picks the month, the two arrows move it by one and a click on a day stores that day; each of
 * them has ShowMonth fill the grid anew. Changed is run for clicks, not for SetRange.
 */
#include "app/widgets/DatePicker.h"

#include "engine/text/Culture.h"

namespace Orvex {

using std::chrono::year_month;

static constexpr int kWeek = 7;

static year_month MonthOf(DateTime day) { return {day.Calendar().year(), day.Calendar().month()}; }

void DatePicker::OnCreate() {
    _earlierButton->Clicked.Add(*this, [this] { Turn(-1); });
    _laterButton->Clicked.Add(*this, [this] { Turn(1); });
}

void DatePicker::SetRange(DateTime first, DateTime last, std::optional<DateTime> chosen) {
    _first = first.Date();
    _last = last.Date();
    _chosen = chosen && *chosen >= _first && *chosen <= _last ? chosen : std::nullopt;
    // With nothing chosen, the range's first month is shown.
    _month = MonthOf(_chosen.value_or(_first));
    ShowMonth();
}
void DatePicker::Turn(int months) {
    _month += std::chrono::months(months);
    ShowMonth();
}

// The names of the days stand above; weeks begin on Monday.
void DatePicker::ShowMonth() {
    const auto& names = Culture::Current().Calendar();
    const std::chrono::sys_days begin = _month / 1, end = (_month + std::chrono::months(1)) / 1;
    // Empty cells before the 1st. Monday is 1 in the ISO count, so a month that begins on a
    // Thursday has 4 - 1 = 3.
    const int before = int(std::chrono::weekday(begin).iso_encoding()) - 1;
    _title->SetText(names.months[unsigned(_month.month()) - 1] + " " + std::to_string(int(_month.year())));
    // Compares months, not days, so the arrows stop at the months that hold the ends of the range.
    _earlierButton->SetInteractable(_month > MonthOf(_first));
    _laterButton->SetInteractable(_month < MonthOf(_last));
    _days->Show<Button>(size_t(kWeek + before + (end - begin).count()), [&](Button& cell, size_t i) {
        // Takes off what an earlier month may have left on the cell; otherwise one click could
        // choose two days.
        cell.Clicked.Clear();
        cell.SetInteractable(false);
        if (i < kWeek) {
            cell.SetStyle("tool small muted center");
            // The names begin with Sunday: cell 0 takes name 1, Monday, and cell 6 takes name 0.
            return cell.SetText(names.shortDays[(i + 1) % kWeek]);
        }
        // Counts from 0 for the 1st: with 3 empty cells, cell 7 gives -3 and cell 10 gives 0.
        const int number = int(i) - kWeek - before;
        const DateTime day{(begin + std::chrono::days(number)).time_since_epoch(), _first.Zone};
        cell.SetStyle(_chosen == day ? "square primary" : "tool center");
        cell.SetText(number < 0 ? "" : std::to_string(number + 1));
        cell.Host().SetName("day" + cell.Text());
        if (number < 0 || day < _first || day > _last) return;
        cell.SetInteractable(true);
        cell.Clicked.Add(*this, [this, day] {
            _chosen = day;
            ShowMonth();
            Changed.Run(day);
        });
    });
}

}  // namespace Orvex
