#pragma once

#include "app/screens/Dialog.h"
#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Asks the player something, one question at a time. Who can wait for the answer says `Confirm`.
struct GenericConfirmationSignal {
    std::string TitleText = {}, DescriptionText = {};
    std::string PrimaryButtonText = {};  // "Ok" when empty
    std::function<void()> OnPrimaryClick = {};
    bool HasSecondaryButton = false;
    std::string SecondaryButtonText = {};  // "Cancel" when empty
    std::function<void()> OnSecondaryClick = {};
    Ref<const Owner> Asker = {};  // whose end takes the question back
};

// The dialog for these questions. True for the primary button.
class UiGenericConfirmation : public Dialog {
public:
    Task<bool> Run(GenericConfirmationSignal question);

private:
    Slot<Label> _title{this, "title"}, _description{this, "description"};
    Slot<Button> _secondaryButton{this, "secondaryButton"}, _primaryButton{this, "primaryButton"};
};

// Whether the player agrees: `if (!co_await Confirm(*this, "Sell it?")) co_return;`
Task<bool> Confirm(Scoped& asker, std::string title, std::string text = "", std::string yes = "",
                   std::string no = "");

// Puts the questions that come as signals.
class GenericConfirmations : public Component {
public:
    void OnCreate() override { On(&GenericConfirmations::OnConfirmationSignal); }
    void OnUpdate() override;

private:
    void OnConfirmationSignal(const GenericConfirmationSignal& signal);
    Task<> Put(GenericConfirmationSignal signal);

    Flow _question;
    Ref<const Owner> _asker;
    bool _hasAsker = false;
};

}  // namespace Orvex
