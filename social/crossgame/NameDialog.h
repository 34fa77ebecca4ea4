#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Without pictures, which other phones may not have.
std::string FilterOutEmojis(std::string_view text);
// At most that long as the server counts: some letters count twice.
std::string FirstUnits(std::string_view text, int units);

// Asks for a name until it is saved or the player has had enough; tells what was saved. All texts are keys or
// ready to be shown.
class NameDialog : public Dialog {
public:
    struct Question {
        std::string title, description, about, placeholder, yes, no;
        std::string name;  // as it is now
        int limit = 0;
        bool isPlain = false;  // no emojis, and not empty
        // Ends with the text of an error, or with nothing.
        std::function<Task<std::string>(std::string name)> save;
    };
    Task<std::optional<std::string>> Run(Question question);

private:
    void Check(const Question& question);

    Slot<Label> _title{this, "title"}, _description{this, "description"}, _about{this, "about"},
        _error{this, "error"};
    Slot<TextField> _name{this, "nameField"};
    Slot<Button> _saveButton{this, "saveButton"}, _cancelButton{this, "cancelButton"};
};

}  // namespace Orvex
