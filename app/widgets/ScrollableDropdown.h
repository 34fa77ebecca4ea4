#pragma once

#include "engine/ui/Dropdown.h"

namespace Orvex {

// Chooses a day, a month or a year, or from options of somebody else's.
class ScrollableDropdown : public Dropdown {
public:
    enum class DropdownType { Day, Month, Year, Custom };
    void SetType(DropdownType type);
    // "Mar" for "March", in the player's language; none when it is no month.
    static std::optional<std::string> GetAbbreviatedFromFullName(std::string_view fullname);
    // The day of the month, the month from 1, or the year; 0 before a choice.
    int Number() const { return Value() ? _first + _step * (Value() - 1) : 0; }
    HandlerList<> OnOptionsOpened;
    HandlerList<int> OnOptionClicked;  // also with the old number, when the list closes without a choice

    void OnClick(const Touch& touch) override {
        Dropdown::OnClick(touch);
        OnOptionsOpened.Run();
    }
    void OnCreate() override {
        Closed.Add(*this, [this] { OnOptionClicked.Run(Number()); });
    }

private:
    int _first = 1, _step = 1;
};

}  // namespace Orvex
