/*
 * Turns three dropdowns into a date of birth and the date into Child or Adult. Each chosen option
 * runs ShowAnswer, which shows the submit button only for a date that exists. Ask can therefore
 * wait for that button and simply validate once more to get its result.
 */
#include "app/login/AgeGateUi.h"

#include "app/screens/Tapped.h"
#include "platform/auth/AgeGate.h"

namespace Orvex {

using enum DobValidationType;

void AgeGateUi::OnCreate() {
    using enum ScrollableDropdown::DropdownType;
    _month->SetType(Month);
    _day->SetType(Day);
    _year->SetType(Year);
    for (auto* dropdown : {&_month, &_day, &_year}) {
        (*dropdown)->OnOptionsOpened.Add(*this, [this] {
            // While a list is open, the answer to the old date no longer counts.
            _invalidText->Hide();
            _submitButton->Hide();
        });
        (*dropdown)->OnOptionClicked.Add(*this, [this] { ShowAnswer(); });
    }
    ShowAnswer();
}

DobValidationType AgeGateUi::ValidateBirthday() const {
    const int month = _month->Number(), day = _day->Number(), year = _year->Number();
    // A 0 stands for a part not chosen yet; then neither the error nor the button shows.
    if (!month || !day || !year) return Unassigned;
    const std::chrono::year_month_day birthdate{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                                std::chrono::day(unsigned(day))};
    // Three good numbers need not make a date: 30 February fails here.
    if (!birthdate.ok()) return Invalid;
    return _ageGate->AgeGatePassed(birthdate) ? Adult : Child;
}

void AgeGateUi::ShowAnswer() {
    const DobValidationType answer = ValidateBirthday();
    _invalidText->Show(answer == Invalid);
    _submitButton->Show(answer == Child || answer == Adult);
}

Task<DobValidationType> AgeGateUi::Ask() {
    co_await Tapped(*this, *_submitButton);
    co_return ValidateBirthday();
}

}  // namespace Orvex
