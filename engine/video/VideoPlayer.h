#pragma once

#include "engine/core/Component.h"
#include "engine/render/Sprite.h"

namespace Engine {

struct VideoClip {
    std::string name;
    float length = 5;  // seconds
    Sprite picture;    // stands for the film
};

// Plays a clip in real time, whatever the game's time does.
class VideoPlayer : public Component {
public:
    void SetClip(VideoClip clip);
    const VideoClip& Clip() const { return _clip; }

    void Play();  // goes on; from the start after the end
    void Pause() { _state = _state == State::Playing ? State::Paused : _state; }
    void Stop();
    void Seek(float time) { _time = std::clamp(time, 0.0f, Length()); }

    bool IsPlaying() const { return _state == State::Playing; }
    bool IsPaused() const { return _state == State::Paused; }
    float Time() const { return _time; }
    float Length() const { return _clip.length; }

    bool loop = false;
    HandlerList<> ended;  // each time the end is reached

    void OnUpdate() override;

private:
    enum class State : uint8_t { Stopped, Playing, Paused };
    VideoClip _clip;
    float _time = 0;
    State _state = State::Stopped;
};

}  // namespace Engine
