#pragma once

#include "engine/core/Component.h"
#include "engine/motion/Clip.h"

namespace Engine {

// Plays a clip whose events hold for a while, as lines of a dialogue do. An event is announced once each time
// the timeline comes into it, be it by playing or by a jump; who pauses there stays exactly there. Its sound
// plays only the first time.
class Timeline : public Component {
public:
    enum class Wrap : uint8_t { Stop, Hold, Loop };

    // By name from the clips of the host (see ClipLibrary), or any clip that outlives the timeline.
    bool Play(std::string_view clip, Wrap wrap = Wrap::Stop);
    void Play(const Clip& clip, Wrap wrap = Wrap::Stop);
    void Pause() { _playing = false; }
    void Resume() { _playing = _clip; }
    void Stop();  // back to the beginning

    bool Playing() const { return _playing; }
    float Time() const { return _time; }
    float Length() const { return _clip ? _clip->length : 0; }
    const Clip* Current() const { return _clip; }
    const Clip::Event* Find(std::string_view event) const;

    void SetTime(float time) { _time = std::clamp(time, 0.0f, Length()); }
    void Evaluate();  // shows the present moment and announces the events that it lies in
    void Step(float seconds);

    bool manual = false;  // moves only by SetTime, Evaluate and Step

    HandlerList<const Clip::Event&> reached;
    HandlerList<> stopped;

    void OnUpdate() override {
        if (!manual && _playing) Step(Loop().clock.delta);
    }

private:
    Inject<ClipLibrary> _library{Need::Optional};
    const Clip* _clip = nullptr;
    ClipPose _pose;
    std::vector<uint8_t> _inside, _heard;  // for each event
    float _time = 0;
    Wrap _wrap = Wrap::Stop;
    bool _playing = false;
};

}  // namespace Engine
