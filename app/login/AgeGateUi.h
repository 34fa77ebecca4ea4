#pragma once

#include "app/widgets/ScrollableDropdown.h"
#include "engine/text/EnumNames.h"
#include "engine/ui/Widgets.h"

namespace Corvane::Platform::Auth {
class AgeGate;
}

namespace Orvex {

// What the player's date of birth says. The device remembers the number under that name, also after a logout.
NAMED_ENUM(DobValidationType, int32_t, Unassigned, Invalid, Child, Adult)
inline constexpr const char* PLAYERPREF_AGEGATE = "Orv.AgeGate";

// Asks for the date of birth and keeps only whether the player is a child.
class AgeGateUi : public Component {
public:
    void OnCreate() override;
    // Once the player has given a date that exists.
    Task<DobValidationType> Ask();

private:
    DobValidationType ValidateBirthday() const;
    void ShowAnswer();

    Slot<ScrollableDropdown> _month{this, "month"}, _day{this, "day"}, _year{this, "year"};
    Slot<Label> _invalidText{this, "invalidText"};
    Slot<Button> _submitButton{this, "submitButton"};
    Inject<Corvane::Platform::Auth::AgeGate> _ageGate;
};

}  // namespace Orvex
