/*
 * Keeps a clock of its own and one texture in step with it: OnUpdate adds the real time that
 * passed, and Show reads the film up to there, queues pictures and hands sound to the audio ahead
 * of time. Seek only moves the clock and sets _moved; the film itself jumps in the next Show, so
 * several seeks in a frame cost one jump.
 */
#include "engine/video/VideoPlayer.h"

#include "engine/core/Log.h"

namespace Engine {

void VideoPlayer::SetFilm(const std::filesystem::path& file) {
    Stop();
    std::string error;
    _film = Film::Open(file, error);
    if (!_film) Log::Error("Can't play " + file.string() + ": " + error);
    _length = _film ? static_cast<float>(_film->Length()) : 0;
    SetTarget(std::move(_target));
}

void VideoPlayer::SetTarget(std::shared_ptr<Texture> target) {
    _target = std::move(target);
    _picture =
        _film && !_target ? std::make_shared<Texture>(Image(_film->Size()), Texture::Filter::Flat) : _target;
    Seek(_time);
}

void VideoPlayer::Play() {
    if (_state == State::Playing) return;
    // Seeks even to where it stands, since sound that was read while paused was dropped and has to
    // be read again.
    Seek(_state == State::Stopped && _time >= _length ? 0 : _time);
    _state = State::Playing;
}

void VideoPlayer::Pause() {
    if (_state != State::Playing) return;
    _state = State::Paused;
    Silence();
}

void VideoPlayer::Stop() {
    _state = State::Stopped;
    Seek(0);
}

void VideoPlayer::Seek(float time) {
    _time = std::clamp(time, 0.0f, _length);
    _moved = true;
    Silence();
}

void VideoPlayer::Silence() {
    if (_audio) _audio->StopRecording(*this);
}

void VideoPlayer::Show() {
    static constexpr double kAhead = 0.25;  // of the sound, so that it has no gaps
    static constexpr size_t kMostPictures = 16;
    bool jumped = false;
    if (std::exchange(_moved, false)) {
        _film->Seek(_time);
        _ahead.clear();
        // Without sound there is nothing to wait for; the largest value keeps needsMore from
        // reading on for it.
        _heard = _film->HasSound() ? _time : std::numeric_limits<double>::max();
        jumped = true;
    }
    const auto isDue = [&](const Film::Piece& picture) { return picture.time <= _time; };
    const auto needsMore = [&] {
        if (_ahead.size() >= kMostPictures) return false;
        // Only a last picture that lies in the future proves that the one due now was read.
        return _ahead.empty() || isDue(_ahead.back()) || (IsPlaying() && _heard < _time + kAhead);
    };
    while (needsMore()) {
        auto piece = _film->Read(_time, _picture->Size());
        if (!piece) break;
        if (!piece->sound.empty()) {
            _heard = piece->end;
            if (_audio && IsPlaying())
                _audio->PlayRecording(*this, std::move(piece->sound), piece->time - _time);
        } else {
            _ahead.push_back(std::move(*piece));
        }
    }
    // Right after a jump the next picture serves as well.
    std::optional<Image> latest;
    while (!_ahead.empty() && (isDue(_ahead.front()) || (jumped && !latest))) {
        latest = std::move(_ahead.front().picture);
        _ahead.pop_front();
    }
    if (latest) _picture->SetImage(std::move(*latest));
}

void VideoPlayer::OnUpdate() {
    if (IsPlaying()) _time += Loop().clock.realDelta;
    if (_film && _time < _length) Show();
    if (!IsPlaying() || _time < _length) return;
    if (loop && _length > 0) {
        // The overshoot is kept: at 2.1 of 2 seconds it goes on at 0.1.
        Seek(std::fmod(_time, _length));
    } else {
        _time = _length;
        _state = State::Stopped;
    }
    // Comes last, so that a handler finds the final state and may play again.
    ended.Run();
}

}  // namespace Engine
