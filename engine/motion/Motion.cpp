#include "engine/motion/Motion.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"

namespace Engine {

namespace {
Motion& Current() { return *FrameLoop::Current().motion; }
}  // namespace

void TweenState::Apply(float at) const {
    float round = 0;
    float t = 1;
    if (seconds > 0) {
        round = std::floor(at / seconds);
        t = at / seconds - round;
    }
    if (loops >= 0 && at >= Length()) {
        round = static_cast<float>(loops - 1);
        t = 1;
    }
    if (loop == Loop::Yoyo && std::fmod(round, 2.0f) == 1) t = 1 - t;
    apply(curve ? curve(t) : Evaluate(ease, t));
}

void TweenState::TakeFrom(TweenState& other) {
    if (other.HasOwner()) InsertBefore(other);
    apply = std::move(other.apply);
    curve = std::move(other.curve);
    completed = std::move(other.completed);
    seconds = other.seconds;
    loops = other.loops;
    ease = other.ease;
    loop = other.loop;
    ended = other.ended;
}

Motion::~Motion() {
    for (auto& tween : _running) tween->Leave();
}

Tween Motion::Start(Owner& owner, float seconds, std::function<void(float)> apply) {
    std::unique_ptr<TweenState> tween;
    if (_free.empty()) {
        tween = std::make_unique<TweenState>();
    } else {
        tween = std::move(_free.back());
        _free.pop_back();
    }
    tween->BelongTo(owner);
    tween->target = &owner;
    tween->seconds = seconds;
    tween->apply = std::move(apply);
    tween->ended = false;
    _running.push_back(std::move(tween));
    return Tween(_running.back().get(), _running.back()->serial);
}

void Motion::Step(const Clock& clock) {
    for (size_t i = 0, count = _running.size(); i < count; ++i) {
        TweenState& tween = *_running[i];
        if (tween.ended || tween.paused) continue;
        tween.time += (tween.unscaled ? clock.realDelta : clock.delta) * tween.speed;
        float at = tween.time - tween.delay;
        if (at < 0) continue;
        if (at >= tween.Length())
            End(tween, true);
        else
            Log::Guard("a tween", [&] { tween.Apply(at); });
    }
    size_t kept = 0;
    for (size_t i = 0; i < _running.size(); ++i) {  // a woken task may start new ones
        if (_running[i]->ended)
            Recycle(std::move(_running[i]));
        else
            _running[kept++] = std::move(_running[i]);
    }
    _running.resize(kept);
}

void Motion::End(TweenState& tween, bool complete) {
    if (tween.ended) return;
    tween.ended = true;
    tween.Leave();
    if (!complete) return;
    Log::Guard("a tween", [&] {
        if (tween.loops >= 0) tween.Apply(tween.Length());
        if (auto completed = std::move(tween.completed)) completed();
    });
}

template <class Match>
void Motion::End(Match match, bool complete) {
    for (size_t i = 0, count = _running.size(); i < count; ++i)
        if (_running[i] && !_running[i]->ended && match(*_running[i])) End(*_running[i], complete);
}

std::unique_ptr<TweenState> Motion::Release(TweenState& tween) {
    auto released = std::make_unique<TweenState>();
    released->TakeFrom(tween);
    End(tween, false);
    return released;
}

void Motion::Recycle(std::unique_ptr<TweenState> tween) {
    uint32_t serial = tween->serial + 1;
    Link waiting;
    waiting.Take(tween->waiting);
    tween->apply = nullptr;
    tween->curve = nullptr;
    tween->completed = nullptr;
    tween->id.clear();
    tween->delay = tween->time = 0;
    tween->speed = 1;
    tween->loops = 1;
    tween->ease = Ease::OutQuad;
    tween->loop = Loop::Restart;
    tween->unscaled = tween->paused = false;
    tween->serial = serial;
    _free.push_back(std::move(tween));
    while (waiting.Linked()) {
        auto* waiter = static_cast<Tween::Awaiter*>(waiting.next);
        waiter->Unlink();
        waiter->task->Resume();
    }
}

TweenState* Tween::Find() const {
    return _state && _state->serial == _serial && !_state->ended ? _state : nullptr;
}

#define ORVEX_SET(change)             \
    if (TweenState* tween = Find()) { \
        change;                       \
    }                                 \
    return *this

Tween& Tween::SetEase(Ease ease) { ORVEX_SET(tween->ease = ease); }
Tween& Tween::SetEase(std::function<float(float)> curve) { ORVEX_SET(tween->curve = std::move(curve)); }
Tween& Tween::SetDelay(float seconds) { ORVEX_SET(tween->delay = seconds); }
Tween& Tween::SetLoops(int count, Loop kind) { ORVEX_SET(tween->loops = count; tween->loop = kind); }
Tween& Tween::SetId(std::string_view id) { ORVEX_SET(tween->id = id); }
Tween& Tween::SetTarget(const void* target) { ORVEX_SET(tween->target = target); }
Tween& Tween::SetUnscaled() { ORVEX_SET(tween->unscaled = true); }
Tween& Tween::SetSpeed(float factor) { ORVEX_SET(tween->speed = factor); }
Tween& Tween::OnComplete(std::function<void()> action) { ORVEX_SET(tween->completed = std::move(action)); }
#undef ORVEX_SET

void Tween::Kill() {
    if (TweenState* tween = Find()) Current().End(*tween, false);
}
void Tween::Complete() {
    if (TweenState* tween = Find()) Current().End(*tween, true);
}
void Tween::Pause(bool paused) {
    if (TweenState* tween = Find()) tween->paused = paused;
}

void Tween::Awaiter::Start(TaskPromise& waiter) {
    task = &waiter;
    InsertBefore(state->waiting);
}

void KillTweens(std::string_view id) {
    Current().End([id](const TweenState& tween) { return tween.id == id; }, false);
}
void KillTweensOf(const void* target) {
    Current().End([target](const TweenState& tween) { return tween.target == target; }, false);
}
void CompleteTweens(std::string_view id) {
    Current().End([id](const TweenState& tween) { return tween.id == id; }, true);
}
void CompleteTweensOf(const void* target) {
    Current().End([target](const TweenState& tween) { return tween.target == target; }, true);
}

Tween Animate(Owner& owner, float seconds, std::function<void(float)> apply) {
    return Current().Start(owner, seconds, std::move(apply));
}

namespace {

// A tween of a node's property from where it is when the tween begins.
template <class T, class Get, class Set>
Tween Change(Node& node, T to, float seconds, Get get, Set set) {
    return Animate(node, seconds, [&node, to, get, set, from = std::optional<T>()](float t) mutable {
        if (!from) from = get(node);
        if constexpr (std::is_same_v<T, glm::quat>)
            set(node, glm::slerp(*from, to, t));
        else
            set(node, *from + (to - *from) * t);
    });
}

// A damped swing: 0 at both ends.
float Swing(float t, int vibrato, float elasticity) {
    float wave = std::sin(t * glm::pi<float>() * static_cast<float>(vibrato));
    if (wave < 0) wave *= elasticity;
    return wave * (1 - t);
}

}  // namespace

Tween MoveLocal(Node& node, glm::vec3 to, float seconds) {
    return Change(
        node, to, seconds, [](Node& n) { return n.LocalPosition(); },
        [](Node& n, glm::vec3 value) { n.SetLocalPosition(value); });
}
Tween Move(Node& node, glm::vec3 to, float seconds) {
    return Change(
        node, to, seconds, [](Node& n) { return n.Position(); },
        [](Node& n, glm::vec3 value) { n.SetPosition(value); });
}
Tween Scale(Node& node, glm::vec3 to, float seconds) {
    return Change(
        node, to, seconds, [](Node& n) { return n.LocalScale(); },
        [](Node& n, glm::vec3 value) { n.SetLocalScale(value); });
}
Tween RotateLocal(Node& node, glm::quat to, float seconds) {
    return Change(
        node, to, seconds, [](Node& n) { return n.LocalRotation(); },
        [](Node& n, glm::quat value) { n.SetLocalRotation(value); });
}
Tween PunchScale(Node& node, glm::vec3 by, float seconds, int vibrato, float elasticity) {
    return Animate(node, seconds,
                   [&node, by, vibrato, elasticity, rest = node.LocalScale()](float t) {
                       node.SetLocalScale(rest + by * Swing(t, vibrato, elasticity));
                   })
        .SetEase(Ease::Linear);
}
Tween PunchRotation(Node& node, glm::vec3 degrees, float seconds, int vibrato, float elasticity) {
    return Animate(node, seconds,
                   [&node, degrees, vibrato, elasticity, rest = node.LocalRotation()](float t) {
                       node.SetLocalRotation(
                           rest * glm::quat(glm::radians(degrees) * Swing(t, vibrato, elasticity)));
                   })
        .SetEase(Ease::Linear);
}
Tween DelayedCall(Owner& owner, float seconds, std::function<void()> action) {
    return Animate(owner, seconds, [](float) {}).OnComplete(std::move(action));
}

struct Sequence::Step {
    std::unique_ptr<TweenState> tween;  // or an action
    std::function<void()> action;
    float at = 0;
    bool done = false;
};

Sequence& Sequence::Insert(float at, Tween tween) {
    if (TweenState* state = tween.Find()) {
        auto step = std::make_shared<Step>();
        step->at = at + state->delay;
        step->tween = Current().Release(*state);
        _end = std::max(_end, step->at + step->tween->Length());
        _steps.push_back(std::move(step));
    }
    return *this;
}
Sequence& Sequence::Append(Tween tween) {
    _last = _end;
    return Insert(_last, tween);
}
Sequence& Sequence::Join(Tween tween) { return Insert(_last, tween); }
Sequence& Sequence::Interval(float seconds) {
    _last = _end += seconds;
    return *this;
}
Sequence& Sequence::Call(std::function<void()> action) {
    auto step = std::make_shared<Step>();
    step->at = _end;
    step->action = std::move(action);
    _steps.push_back(std::move(step));
    return *this;
}

Tween Sequence::Run() {
    std::stable_sort(_steps.begin(), _steps.end(), [](auto& a, auto& b) { return a->at < b->at; });
    return Animate(_owner, _end,
                   [steps = std::move(_steps), length = _end, before = 0.0f](float t) mutable {
                       float now = t * length;
                       bool again = now < before;  // a new round
                       before = now;
                       for (auto& step : steps) {
                           if (step->tween && step->tween->ended) continue;  // with its owner
                           if (again) step->done = false;
                           if (step->done || now < step->at) continue;
                           step->done = !step->tween || now >= step->at + step->tween->Length() || t >= 1;
                           if (!step->tween) {
                               step->action();
                               continue;
                           }
                           step->tween->Apply(now - step->at);
                           if (step->done && step->tween->completed) step->tween->completed();
                       }
                   })
        .SetEase(Ease::Linear);
}

}  // namespace Engine
