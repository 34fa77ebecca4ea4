/*
 * Moves a node's animation states on through time, one state a layer. Step does the work: it
 * enters the start state when there is no layer yet, lets layer 0 take a transition whose
 * condition holds, then has Advance lead each layer through its events and rounds. A state is
 * entered only through Play, which numbers the entry in `entered`. Handlers may play another
 * state, rebind or destroy the animator, so code that goes on after them first checks a Ref to
 * itself and that number.
 */
#include "engine/motion/Animator.h"

#include "engine/core/Log.h"
#include "engine/core/Node.h"

namespace Engine {

// Looked up at first use and kept until UseClips replaces it. The animated node comes with the set
// and may be an ancestor of the host.
const ClipSet& Animator::Clips() {
    if (!_clips) {
        static const ClipSet kNone;
        ClipLibrary::Found found = _library ? _library->For(Host()) : ClipLibrary::Found{kNone, Host()};
        _clips = &found.clips;
        _animated = found.node;
    }
    return *_clips;
}

// Rebind is needed because the layers still point at clips of the former set.
void Animator::UseClips(const ClipSet& clips) {
    _clips = &clips;
    _animated = Host();
    Rebind();
}

// A described clip goes before an invented one. Layers keep pointers to invented clips, which a
// map allows since its entries don't move. An undescribed "Open" gets 0.3 seconds with
// "OpenFinished" at their end.
const Clip& Animator::FindClip(std::string_view state) {
    if (const Clip* clip = Clips().Find(state)) return *clip;
    auto known = _undescribed.find(state);
    if (known != _undescribed.end()) return known->second;
    Clip clip;
    clip.name = state;
    clip.events.push_back({clip.length, 0, clip.name + "Finished"});
    return _undescribed.emplace(clip.name, clip).first->second;
}

// Null also for a layer that was made just to fill the gap below a higher one.
const Animator::Layer* Animator::At(int layer) const {
    bool known = layer >= 0 && layer < static_cast<int>(_layers.size()) && _layers[layer].clip;
    return known ? &_layers[layer] : nullptr;
}

const std::string& Animator::State(int layer) const {
    static const std::string kNone;
    const Layer* at = At(layer);
    return at ? at->clip->name : kNone;
}

// Two rounds and 0.5 s into a clip of 2 s give 2.25.
float Animator::NormalizedTime(int layer) const {
    const Layer* at = At(layer);
    return at ? static_cast<float>(at->rounds) + at->time / at->clip->length : 0;
}

float Animator::Length(int layer) const {
    const Layer* at = At(layer);
    return at ? at->clip->length : 0;
}

void Animator::Play(std::string_view state, int layer, std::optional<float> normalizedTime) {
    const Clip& clip = FindClip(state);
    layer = std::max(layer, 0);
    if (layer >= static_cast<int>(_layers.size())) _layers.resize(layer + 1);
    Layer& now = _layers[layer];
    const Clip* left = std::exchange(now.clip, &clip);
    uint32_t entered = now.entered = ++_entries;
    bool backwards = Rate(clip) < 0;
    float start = normalizedTime.value_or(backwards ? 1 : 0);
    // In a looping clip the whole part of the start counts as rounds: 2.25 with a length of 2 s
    // gives 2 rounds and 0.5 s. Otherwise the start is held between 0 and 1.
    now.rounds = clip.loop ? static_cast<int>(std::floor(start)) : 0;
    now.time = std::clamp(start - static_cast<float>(now.rounds), 0.0f, 1.0f) * clip.length;
    now.passed = 0;
    now.dueSounds.clear();
    // An event exactly at the start time is still to come in both directions: forwards it isn't
    // counted, backwards it is the last one counted, which Advance meets first.
    for (const Clip::Event& event : clip.events)
        now.passed += backwards ? event.time <= now.time : event.time < now.time;
    now.pose.Bind(_animated ? *_animated : Host(), clip);
    now.pose.Show(now.time);

    if (left)
        for (const Clip::Event& sound : left->exitSounds) PlaySoundOf(sound, Host());
    for (const Clip::Event& sound : clip.enterSounds) PlaySoundOf(sound, Host());
    // A stateExited handler may destroy the animator or enter another state here; stateEntered is
    // then not run for this one.
    Ref<Animator> self(this);
    if (left) stateExited.Run(left->name, layer);
    if (self && At(layer) && _layers[layer].entered == entered) stateEntered.Run(clip.name, layer);
}

// Watches layer 0 frame by frame; a looping state that runs forwards counts as ended after one
// round. At(0) is asked before `_layers[0]` is read, because Rebind may have emptied the layers
// meanwhile.
Task<> Animator::PlayToEnd(std::string state) {
    Play(state);
    uint32_t entered = _layers[0].entered;
    auto ended = [this] {
        return Rate(*_layers[0].clip) < 0 ? NormalizedTime() <= 0 : NormalizedTime() >= 1;
    };
    auto moves = [this] { return IsLive() || (movedByOthers && Host().ActiveInHierarchy()); };
    while (moves() && At(0) && _layers[0].entered == entered && !ended()) co_await NextFrame();
}

float Animator::GetFloat(std::string_view name) const {
    for (auto& [known, value] : _parameters)
        if (known == name) return value;
    return 0;
}

// The reference holds until the next new parameter, which may move the vector's content.
float& Animator::Parameter(std::string_view name) {
    for (auto& [known, value] : _parameters)
        if (known == name) return value;
    return _parameters.emplace_back(name, 0.0f).second;
}

void Animator::SetTrigger(std::string_view name) {
    bool leads = std::any_of(Clips().transitions.begin(), Clips().transitions.end(),
                             [name](auto& transition) { return transition.parameter == name; });
    if (!leads) return Play(name);
    SetFloat(name, 1);
    if (std::find(_triggers.begin(), _triggers.end(), name) == _triggers.end()) _triggers.emplace_back(name);
}

bool Animator::Holds(const ClipSet::Transition& transition) const {
    float value = GetFloat(transition.parameter);
    switch (transition.comparison) {
        case '<':
            return value < transition.value;
        case '=':
            return value == transition.value;
        default:
            return value > transition.value;
    }
}

void Animator::TakeTransition(int layer) {
    const std::string& state = State(layer);
    for (const ClipSet::Transition& transition : Clips().transitions) {
        // An empty `from` leaves out the target state itself, or that state would start anew at
        // each step while the condition holds. The first transition that fits wins.
        if (transition.from.empty() ? transition.to == state : transition.from != state) continue;
        if (!Holds(transition)) continue;
        // Reset before Play, whose handlers may already set the trigger again.
        if (std::find(_triggers.begin(), _triggers.end(), transition.parameter) != _triggers.end())
            ResetTrigger(transition.parameter);
        return Play(transition.to, layer);
    }
}

void Animator::Step(float seconds) {
    Ref<Animator> self(this);
    if (_layers.empty() && !Clips().start.empty()) Play(Clips().start);
    if (self) TakeTransition(0);
    for (int layer = 0; self && layer < static_cast<int>(_layers.size()); ++layer)
        if (_layers[layer].clip) Advance(layer, seconds);
}

// A speed parameter that nobody has set reads as 0, so its state stands still; a negative rate
// runs backwards.
float Animator::Rate(const Clip& clip) const {
    return clip.speedParameter.empty() ? speed : speed * GetFloat(clip.speedParameter);
}

void Animator::PlaySound(Layer& layer, const Clip::Event& event) {
    if (event.name == "AudioEvent" && layer.clip->justOnePerFrame && std::exchange(layer.sounded, true))
        layer.dueSounds.push_back(&event);
    else
        PlaySoundOf(event, Host());
}

// Goes piece by piece, so that each event runs at its own time. A looping clip of 1 s with an
// event at 0.3, standing at 0.9 and moved by 0.5: 0.1 s leads to the end, 0.3 s to the event in
// the new round, and the last 0.1 s to 0.4.
void Animator::Advance(int layer, float seconds) {
    Ref<Animator> self(this);
    const Clip& clip = *_layers[layer].clip;
    // A waiting sound takes this step's turn, and those that fall due now queue behind it: three
    // due together are heard in three successive steps.
    if (auto& due = _layers[layer].dueSounds; (_layers[layer].sounded = !due.empty())) {
        PlaySoundOf(*due.front(), Host());
        due.erase(due.begin());
    }
    const uint32_t entered = _layers[layer].entered;
    for (;;) {  // to the next event or to either end of the clip
        Layer& now = _layers[layer];
        const float rate = Rate(clip), start = now.time;
        if (rate == 0) return;
        const bool forwards = rate > 0;
        const float end = std::clamp(start + seconds * rate, 0.0f, clip.length);
        const Clip::Event* event = nullptr;
        if (forwards && now.passed < clip.events.size() && clip.events[now.passed].time <= end)
            event = &clip.events[now.passed++];
        if (!forwards && now.passed > 0 && clip.events[now.passed - 1].time >= end)
            event = &clip.events[--now.passed];
        now.time = event ? event->time : end;
        seconds = std::max(0.0f, seconds - (now.time - start) / rate);
        // Shown before the event runs, so that handlers find the parts as they are at its time.
        if (now.time != start) now.pose.Show(now.time);

        if (event) {
            PlaySound(now, *event);
            if (auto handlers = _events.find(event->name); handlers != _events.end())
                Log::Guard(event->name, [&] { handlers->second.Run(event->text); });
            if (!self || !At(layer) || _layers[layer].entered != entered) return;
            continue;
        }
        if (end != (forwards ? clip.length : 0)) return;
        if (!clip.loop) {
            // Time left over is not passed on; the next state begins to move with the following
            // step.
            if (forwards && !clip.next.empty()) Play(clip.next, layer);
            return;
        }
        now.rounds += forwards ? 1 : -1;
        now.time = forwards ? 0 : clip.length;
        now.passed = forwards ? 0 : clip.events.size();
        now.dueSounds.clear();
        if (seconds == 0) return;
    }
}

// Layers go without exit sounds or stateExited. The clip set and the event handlers stay.
void Animator::Rebind() {
    _layers.clear();
    _parameters.clear();
    _triggers.clear();
}

HandlerList<const std::string&>& Animator::Event(std::string_view name) {
    auto known = _events.find(name);
    return known != _events.end() ? known->second : _events[std::string(name)];
}

void Animator::OnUpdate() { Step(unscaled ? Loop().clock.realDelta : Loop().clock.delta); }

// Switching off the component alone keeps the state, as long as the node is still active.
void Animator::OnDisable() {
    if (!keepStateOnDisable && !Host().ActiveInHierarchy()) Rebind();
}

}  // namespace Engine
