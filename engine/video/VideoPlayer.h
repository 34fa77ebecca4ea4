#pragma once

#include "engine/audio/Audio.h"
#include "engine/core/Component.h"
#include "engine/render/Texture.h"
#include "engine/video/Film.h"

namespace Engine {

// Plays a film in real time, whatever the game's time does.
class VideoPlayer : public Component {
public:
    // From then on the film's first picture can be seen. One that can't be read has no length: it is over as
    // soon as it is played.
    void SetFilm(const std::filesystem::path& file);
    // What can be seen now; the same texture for the whole film. Null without a film.
    const std::shared_ptr<Texture>& Picture() const { return _picture; }
    // Into a texture of one's own, in its size; null for the player's own again.
    void SetTarget(std::shared_ptr<Texture> target);

    void Play();  // goes on; from the start after the end
    void Pause();
    void Stop();
    void Seek(float time);

    bool IsPlaying() const { return _state == State::Playing; }
    bool IsPaused() const { return _state == State::Paused; }
    float Time() const { return _time; }
    float Length() const { return _length; }

    bool loop = false;
    HandlerList<> ended;  // each time the end is reached

    void OnUpdate() override;
    void OnDisable() override { Silence(); }

private:
    enum class State : uint8_t { Stopped, Playing, Paused };

    void Show();
    void Silence();

    Inject<Audio> _audio{Need::Optional};
    std::unique_ptr<Film> _film;
    std::shared_ptr<Texture> _target, _picture;
    std::deque<Film::Piece> _ahead;  // pictures that were read but are not due
    double _heard = 0;               // until then the sound was read
    bool _moved = false;             // the film has to be read from another place
    float _time = 0, _length = 0;
    State _state = State::Stopped;
};

}  // namespace Engine
