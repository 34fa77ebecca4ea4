/*
 * Opens a tutorial on request: ShowTutorialButton fires a ShowTutorialSignal with its tutorial,
 * TutorialLauncher hears it and asks for a TutorialController, which shows the pages until it is
 * closed. The tutorial travels as a shared pointer, so its pages aren't copied on the way.
 */
#pragma once

#include "app/screens/Dialog.h"
#include "engine/core/Flow.h"
#include "engine/ui/Widgets.h"
#include "tutorial/replay/FilmPicture.h"
#include "tutorial/replay/TutorialObject.h"

namespace Orvex {

// A tutorial to leaf through.
class TutorialController : public Dialog {
public:
    Task<> Run(std::shared_ptr<const TutorialObject> tutorial);
    // All around.
    void Next() { Turn(1); }
    void Previous() { Turn(-1); }

private:
    void Turn(int by);
    void ShowPage();

    Slot<Picture> _headerImage{this, "headerImage"};
    Slot<FilmPicture> _film{this, "film"};
    Slot<Label> _txtTutorial{this, "txtTutorial"}, _txtContent{this, "txtContent"}, _page{this, "page"};
    Slot<Column> _place{this, "place"};
    Slot<Button> _closeButton{this, "closeButton"}, _nextPageButton{this, "nextPageButton"},
        _prevPageButton{this, "prevPageButton"};
    std::shared_ptr<const TutorialObject> _tutorial;
    // Counts from 0 and is an index into TutorialPages; the label shows it plus 1.
    int _currPage = 0;
    Ref<Node> _currPageTemplate;
};

// A button that leads to one.
class ShowTutorialButton : public Component {
public:
    std::shared_ptr<const TutorialObject> Tutorial;
    void OnStart() override {
        // Tutorial is read at the click and not here, so it can be set, or changed, after the
        // component was added.
        Host().GetOrAdd<Button>().Clicked.Add(*this, [this] { Fire(ShowTutorialSignal{Tutorial}); });
    }
};

// Opens whatever somebody wants to read; one at a time.
class TutorialLauncher : public Service {
public:
    void OnCreate() override {
        On<ShowTutorialSignal>([this](const ShowTutorialSignal& signal) {
            _shown.Begin([&]() -> Task<> { return Ask<TutorialController>(*this, signal.Tutorial); });
        });
    }

private:
    Flow _shown;
};

}  // namespace Orvex
