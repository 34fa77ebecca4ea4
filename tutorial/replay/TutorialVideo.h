#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "tutorial/replay/FilmPicture.h"

namespace Orvex {

// A book slides in and opens at a film, with what there is to do.
class TutorialVideo : public Dialog {
public:
    TutorialVideo() { transitionInDuration = transitionOutDuration = 0.5f; }
    Task<> Run(std::string clip, std::string title, std::string instructions);

private:
    Task<> OpenBook();

    Slot<Picture> _bookObject{this, "bookObject"};
    Slot<CanvasGroup> _bookZoomed{this, "bookZoomed"};
    Slot<FilmPicture> _film{this, "film"};
    Slot<Label> _title{this, "title"}, _instructions{this, "instructions"};
    Slot<Button> _endButton{this, "endButton"};
};

}  // namespace Orvex
