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
    void OnCreate() override {
        SlideInPanel::OnCreate();
        _cancelButton->Clicked.Add(*this, [this] { Slide(false); });
    }

private:
    Slot<Label> _question{this, "question"};
    Slot<Button> _cancelButton{this, "cancelButton"};
};

}  // namespace Orvex
