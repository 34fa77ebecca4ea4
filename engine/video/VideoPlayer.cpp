#include "engine/video/VideoPlayer.h"

namespace Engine {

void VideoPlayer::SetClip(VideoClip clip) {
    Stop();
    _clip = std::move(clip);
}

void VideoPlayer::Play() {
    if (_state == State::Stopped && _time >= Length()) _time = 0;
    _state = State::Playing;
}

void VideoPlayer::Stop() {
    _state = State::Stopped;
    _time = 0;
}

void VideoPlayer::OnUpdate() {
    if (!IsPlaying()) return;
    _time += Loop().clock.realDelta;
    if (_time < Length()) return;
    if (loop && Length() > 0) {
        _time = std::fmod(_time, Length());
    } else {
        _time = Length();
        _state = State::Stopped;
    }
    ended.Run();
}

}  // namespace Engine
