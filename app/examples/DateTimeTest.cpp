/*
 * Fills three lists with years, months and days, then shows the chosen date, today and the days
 * between them; a change in one of the lists runs Show again.
 */
#include "app/examples/DateTimeTest.h"

#include "runtime/Epoch.h"

namespace Orvex {

using Utils::Epoch;

void DateTimeTest::OnCreate() {
    const auto offer = [this](Slot<Dropdown>& part, int first, int last, int chosen) {
        std::vector<std::string> options;
        for (int number = first; number <= last; ++number) options.push_back(std::to_string(number));
        part->SetOptions(std::move(options));
        // A list's value is an index, not the number shown: in 2026 the years run from 2016 to
        // 2036, so 2026 is index 10.
        part->SetValueWithoutNotify(chosen - first);
        part->Changed.Add(*this, &DateTimeTest::Show);
    };
    const auto today = DateTime::Now().Calendar();
    const int year = int(today.year());
    offer(_year, year - 10, year + 10, year);
    offer(_month, 1, 12, int(unsigned(today.month())));
    offer(_day, 1, 31, int(unsigned(today.day())));
    Show();
}

void DateTimeTest::Show() {
    const auto chosen = [](Slot<Dropdown>& part) {
        return std::stoi(part->Options()[size_t(part->Value())]);
    };
    // The day is added as seconds to the first of the month, so day 31 can be chosen in every
    // month: February 31, 2026 counts as March 3.
    const int64_t date = Epoch::ToEpochTime(DateTime::FromDate(chosen(_year), chosen(_month), 1)) +
                         (chosen(_day) - 1) * Epoch::DAY;
    const int64_t today = Epoch::Today();
    _dateTimeEpoch->SetText("Date Time Epoch : " + std::to_string(date));
    _currentEpoch->SetText("Current Epoch : " + std::to_string(today));
    _totalDays->SetText("Total Days : " + std::to_string((date - today) / Epoch::DAY));
}

}  // namespace Orvex
