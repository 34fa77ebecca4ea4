#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// Without pictures, which other phones may not have.
std::string FilterOutEmojis(std::string_view text);
// At most that long as the server counts: some letters count twice.
std::string FirstUnits(std::string_view text, int units);

// Shows what is to be sent, or asks for it, and stays until it got through or the player has had enough.
// Tells what was sent. Texts are keys or ready to be shown.
class SubmitDialog : public Dialog {
public:
    struct Question {
        std::string title, description;
        std::string body;   // a letter
        std::string about;  // whom it concerns
        std::string yes, no;
        // With a limit there is a field to write in.
        int limit = 0;
        bool isName = false;  // has no emojis, and isn't empty
        std::string placeholder, text;
        // Ends with an error that the player reads, or with nothing.
        std::function<Task<std::string>(std::string text)> send;
    };
    Task<std::optional<std::string>> Run(Question question);

private:
    void Check(const Question& question);

    Slot<Label> _title{this, "title"}, _description{this, "description"}, _body{this, "body"},
        _about{this, "about"}, _error{this, "error"};
    Slot<Element> _letter{this, "letter"};
    Slot<TextField> _field{this, "field"};
    Slot<Button> _sendButton{this, "sendButton"}, _cancelButton{this, "cancelButton"};
};

}  // namespace Orvex
