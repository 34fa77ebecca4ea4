/*
 * Fills a dropdown with days, months or years behind a first entry that stands for no choice, and
 * sets _first and _step so that Number can turn an index back into a value.
 */
#include "app/widgets/ScrollableDropdown.h"

#include "engine/text/Culture.h"
#include "engine/text/DateTime.h"
#include "engine/ui/Ui.h"

namespace Orvex {

void ScrollableDropdown::SetType(DropdownType type) {
    // Indexed by the type, so both orders must agree; Custom gets the dash.
    static constexpr const char* kNothingChosen[] = {"Day", "Month", "Year", "–"};
    std::vector<std::string> options{Ui::In(Scope()).TextFor(kNothingChosen[int(type)])};
    _first = _step = 1;
    if (type == DropdownType::Month) {
        const auto& months = Culture::Current().Calendar().shortMonths;
        options.insert(options.end(), months.begin(), months.end());
    } else if (type == DropdownType::Day) {
        for (int day = 1; day <= 31; ++day) options.push_back(std::to_string(day));
    } else if (type == DropdownType::Year) {
        // Years run backwards from five years ago: in 2024 index 1 is 2019, index 3 is 2017, and
        // the last of the 95 is 1925.
        _first = int(DateTime::Now().Calendar().year()) - 5;
        _step = -1;
        for (int year = _first; year > _first - 95; --year) options.push_back(std::to_string(year));
    }
    SetOptions(std::move(options));
}

std::optional<std::string> ScrollableDropdown::GetAbbreviatedFromFullName(std::string_view fullname) {
    const Culture& culture = Culture::Current();
    const auto& [months, shortMonths, days, shortDays, dayHalves] = culture.Calendar();
    for (size_t month = 0; month < months.size(); ++month)
        if (culture.Compare(months[month], fullname, true) == 0) return shortMonths[month];
    return std::nullopt;
}

}  // namespace Orvex
