#pragma once

#include "app/screens/Screen.h"
#include "engine/core/Flow.h"
#include "tutorial/replay/TutorialObject.h"

namespace Orvex {

// Everything that can be seen again. What is a single film plays in a book of its own.
class TutorialsUiController : public Screen {
public:
    void OnCreate() override;

private:
    void AddEntry(const std::shared_ptr<const TutorialObject>& tutorial);

    Slot<Button> _closeButton{this, "closeButton"};
    Slot<Column> _entries{this, "entries"};
    Flow _activeTutorial;
};

}  // namespace Orvex
