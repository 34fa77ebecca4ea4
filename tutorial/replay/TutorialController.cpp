/*
 * Leafs through one tutorial until the close button is chosen. Run keeps the tutorial and shows
 * the first page; each turn changes _currPage and has ShowPage lay out everything anew.
 */
#include "tutorial/replay/TutorialController.h"

namespace Orvex {

Task<> TutorialController::Run(std::shared_ptr<const TutorialObject> tutorial) {
    _tutorial = std::move(tutorial);
    // Without pages Run ends before the buttons are wired, so Turn never takes a remainder by
    // zero.
    if (!_tutorial || _tutorial->TutorialPages.empty()) co_return;
    _nextPageButton->Clicked.Add(*this, &TutorialController::Next);
    _prevPageButton->Clicked.Add(*this, &TutorialController::Previous);
    ShowPage();
    co_await Choice(*_closeButton);
}

void TutorialController::Turn(int by) {
    const int count = int(_tutorial->TutorialPages.size());
    // Adding count keeps the remainder from going negative: with 3 pages, one back from page 0 is
    // (0 - 1 + 3) % 3 = 2, the last.
    _currPage = (_currPage + by + count) % count;
    ShowPage();
}

void TutorialController::ShowPage() {
    const auto& pages = _tutorial->TutorialPages;
    const TutorialObject::Page& page = pages[size_t(_currPage)];
    _nextPageButton->Show(_currPage + 1 < int(pages.size()));
    _prevPageButton->Show(_currPage > 0);
    _page->Show(pages.size() > 1);
    _page->SetText(std::to_string(_currPage + 1) + " / " + std::to_string(pages.size()));
    if (_currPageTemplate) _currPageTemplate->Destroy();
    const bool isPlain = !page.TutorialTemplate;
    _headerImage->Show(isPlain && !page.Image.empty());
    _film->Host().SetActive(isPlain && !page.Clip.empty());
    _txtTutorial->Show(isPlain);
    _txtContent->Show(isPlain);
    // A template fills the place alone; the plain widgets were hidden above and aren't filled.
    if (!isPlain) {
        _currPageTemplate = page.TutorialTemplate(_place->Host());
        return;
    }
    _headerImage->SetIcon(page.Image);
    _film->Play(page.Clip);
    _txtTutorial->SetTextKey(page.Title);
    _txtContent->SetTextKey(page.Content);
}

}  // namespace Orvex
