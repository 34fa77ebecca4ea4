/*
 * Moves through a clip and announces its events in order of time. Step goes from one event start
 * to the next and calls Evaluate at each, which shows the pose and runs `reached` for the events
 * just entered. A handler may pause, jump, play another clip or destroy the timeline, so both
 * methods check for that afterwards and give up.
 */
#include "engine/motion/Timeline.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"

namespace Engine {

bool Timeline::Play(std::string_view name, Wrap wrap) {
    const Clip* clip = _library ? _library->For(Host()).clips.Find(name) : nullptr;
    if (clip) Play(*clip, wrap);
    return clip;
}

void Timeline::Play(const Clip& clip, Wrap wrap) {
    _clip = &clip;
    _wrap = wrap;
    _time = 0;
    _inside.assign(clip.events.size(), false);
    _heard = _inside;
    _pose.Bind(_library ? _library->For(Host()).node : Host(), clip);
    _playing = true;
}

void Timeline::Stop() {
    _time = 0;
    std::fill(_inside.begin(), _inside.end(), false);
    if (std::exchange(_playing, false)) stopped.Run();
}

const Clip::Event* Timeline::Find(std::string_view name) const {
    if (!_clip) return nullptr;
    for (const Clip::Event& event : _clip->events)
        if (event.name == name) return &event;
    return nullptr;
}

void Timeline::Evaluate() {
    if (!_clip) return;
    _pose.Show(_time);
    Ref<Timeline> self(this);
    const Clip* clip = _clip;
    const float time = _time;
    for (size_t i = 0; i < _inside.size(); ++i) {
        const Clip::Event& event = clip->events[i];
        bool inside = event.time == time || (event.time < time && time < event.time + event.length);
        // Only coming into an event counts: staying in it or leaving it just updates `_inside`.
        if (std::exchange(_inside[i], inside) || !inside) continue;
        if (!std::exchange(_heard[i], true)) PlaySoundOf(event, Host());
        Log::Guard(event.name, [&] { reached.Run(event); });
        if (!self || _clip != clip || _time != time) return;
    }
}

void Timeline::Step(float seconds) {
    Ref<Timeline> self(this);
    while (_clip) {
        const Clip* clip = _clip;
        float end = std::min(_time + seconds, clip->length);
        float next = end;
        // Events already entered are passed over; one that starts right at `_time` would otherwise
        // hold the loop there for ever.
        for (size_t i = 0; i < _inside.size(); ++i)
            if (float at = clip->events[i].time; !_inside[i] && at >= _time) next = std::min(next, at);
        seconds -= next - _time;
        _time = next;
        const bool wasPlaying = _playing;
        Evaluate();
        // A pause by a handler drops the seconds left, so the time stays exactly on the event.
        if (!self || _clip != clip || _time != next || _playing != wasPlaying) return;
        if (next == clip->length) {
            if (_wrap == Wrap::Stop) return Stop();
            if (_wrap == Wrap::Hold) return;
            _time = 0;
            // The next round announces its events again, but `_heard` is kept, so their sounds
            // stay silent.
            std::fill(_inside.begin(), _inside.end(), false);
            if (seconds <= 0) return;
        } else if (next == end) {
            return;
        }
    }
}

}  // namespace Engine
