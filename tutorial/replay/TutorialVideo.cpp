/*
 * Shows a film in a book that slides in, and waits for the end button. Run awaits neither the film
 * nor the opening of the book, only the button.
 */
#include "tutorial/replay/TutorialVideo.h"

namespace Orvex {

Task<> TutorialVideo::Run(std::string clip, std::string title, std::string instructions) {
    _title->SetTextKey(std::move(title));
    _instructions->SetTextKey(std::move(instructions));
    _film->Play(std::move(clip));
    OpenBook();
    co_await Choice(*_endButton);
}

Task<> TutorialVideo::OpenBook() {
    constexpr float kOutside = -1150, kAside = -100;
    _bookZoomed->SetAlpha(0);
    _bookZoomed->SetBlocksTouches(false);
    _bookObject->Transform().SetAnchoredPosition({kOutside, 0});
    co_await Seconds(0.5f);
    MoveAnchored(*_bookObject, {kAside, 0}, 0.75f).SetEase(Ease::OutBack);
    // The slide takes 0.75 s, so the book rests for 0.075 s. Further down, 0.45 s is less than the
    // 0.5 s of growing, so the fade begins while it still grows.
    co_await Seconds(0.825f);
    MoveAnchored(*_bookObject, {0, 0}, 0.5f);
    Scale(_bookObject->Host(), {1.52f, 1.71f, 1}, 0.5f);
    co_await Seconds(0.45f);
    Fade(*_bookObject, 0, 0.25f);
    co_await Fade(*_bookZoomed, 1, 0.25f);
    _bookZoomed->SetBlocksTouches(true);
}

}  // namespace Orvex
