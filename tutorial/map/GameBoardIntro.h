#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// What is to be seen on the map, and how far the player reaches.
class GameBoardIntro : public Dialog {
public:
    Task<> Run();

private:
    Slot<Picture> _place{this, "place"}, _person{this, "person"}, _find{this, "find"};
    Slot<Button> _doneButton{this, "doneButton"};
};

}  // namespace Orvex
