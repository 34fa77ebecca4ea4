/*
 * Puts a question into a sliding panel; cancelling closes it from within, while saving and
 * deleting are left to whoever listens to the two public buttons.
 */
#pragma once

#include "app/widgets/SlideInPanel.h"

namespace Orvex {

// Asks whether a new look is kept.
class CharacterCreationConfirmPanel : public SlideInPanel {
public:
    Slot<Button> saveButton{this, "saveButton"}, deleteButton{this, "deleteButton"};

    void Ask(const std::string& question, bool canDelete) {
        _question->SetTextKey(question);
        deleteButton->Show(canDelete);
        Slide(true);
    }
    // While the answer is being saved.
    void Rest(bool rests) {
        // Cancel rests too, or the panel could be slid away in the middle of a save.
        for (Button* button : {saveButton.Get(), deleteButton.Get(), _cancelButton.Get()})
            button->SetInteractable(!rests);
    }
    void OnCreate() override {
        // The base goes first, as it puts the panel out of sight and out of reach.
        SlideInPanel::OnCreate();
        _cancelButton->Clicked.Add(*this, [this] { Slide(false); });
    }

private:
    Slot<Label> _question{this, "question"};
    Slot<Button> _cancelButton{this, "cancelButton"};
};

}  // namespace Orvex
