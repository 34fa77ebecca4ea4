/*
 * Declares a dialog with one public step, the coroutine Run; checking, warning and saving are
 * private to it, and its controls are bound by the names of child elements.
 */
#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class Choices;
class PlayerApi;

// Asks a newcomer for their name, until the server has one.
class IntroTutorialNameSelectorUi : public Dialog {
public:
    Task<> Run();

private:
    bool ValidName(const std::string& name);
    void Warn(const char* text);
    // Takes the name by value, so the coroutine keeps its own copy of the text.
    Task<bool> Save(std::string name);

    Slot<Element> _nameSelectorPanel{this, "nameSelectorPanel"}, _confirmModal{this, "confirmModal"},
        _busy{this, "busy"};
    Slot<TextField> _inputField{this, "inputField"};
    Slot<Label> _txtError{this, "txtError"}, _txtConfirmName{this, "txtConfirmName"};
    Slot<Button> _saveButton{this, "saveButton"}, _confirmSaveButton{this, "confirmSaveButton"},
        _confirmCancelButton{this, "confirmCancelButton"};
    Inject<Choices> _choices;
    Inject<PlayerApi> _playerApi;
};

}  // namespace Orvex
