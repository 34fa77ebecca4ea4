/*
 * Swaps the looping film of a picture. The old film is stopped and taken off first, so an empty
 * name or a film that can't be loaded leaves the picture blank.
 */
#include "tutorial/replay/FilmPicture.h"

#include "engine/core/Log.h"

namespace Orvex {

Task<> FilmPicture::Play(std::string name) {
    _video->Stop();
    _picture->SetTexture(nullptr);
    if (name.empty()) co_return;
    try {
        _film = co_await ContentSource(Scope()).Find("films/" + name + ".mp4");
    } catch (...) {
        Log::CaughtFailure("a film");
        co_return;
    }
    _video->SetFilm(_film.path);
    _video->loop = true;
    _picture->SetTexture(_video->Picture());
    _video->Play();
}

}  // namespace Orvex
