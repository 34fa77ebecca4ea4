/*
 * Runs tweens: functions that are called with an eased progress until their time is over. Start
 * puts a state into `_running`; Step moves its time and applies it, End finishes it, and the sweep
 * after each step recycles it and wakes the tasks that wait for it. A Tween is a handle made of a
 * pointer and a serial number, which goes dead when the state ends or is reused. A Sequence moves
 * other tweens out of `_running` into steps of its own and runs as a single tween.
 */
#include "engine/motion/Motion.h"

#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"

namespace Engine {

namespace {
Motion& Current() { return Motion::Of(FrameLoop::Current()); }
}  // namespace

// Made at first use and owned by the loop, so each frame loop has its own tweens.
Motion& Motion::Of(FrameLoop& loop) {
    if (!loop.motion) loop.motion = std::make_unique<Motion>();
    return static_cast<Motion&>(*loop.motion);
}

TweenState::~TweenState() = default;

// Splits the time since the delay into a round and a part of it: at 5 with 2 seconds a round gives
// round 2 and t = 0.5. A tween of no length goes straight to t = 1.
void TweenState::Apply(float at) {
    if (std::isinf(seconds)) return PlaySteps(at);  // a sequence with an endless tween
    float round = 0;
    float t = 1;
    if (seconds > 0) {
        round = std::floor(at / seconds);
        t = at / seconds - round;
    }
    // At the very end the division would give the start of one more round, so the last round is
    // shown complete instead. Negative loops go on for ever.
    if (loops >= 0 && at >= Length()) {
        round = static_cast<float>(loops - 1);
        t = 1;
    }
    // A sequence plays each round to its end, so that none of its steps is passed over.
    while (!steps.empty() && _round < round && !ended) {
        // Finishes the round and then shows the start of the next, which takes a restarting
        // sequence back to 0 and makes its steps ready to run again.
        Show(1, _round++);
        Show(0, _round);
    }
    _round = round;
    Show(t, round);
}

void TweenState::Show(float t, float round) {
    if (ended) return;
    // Turned round before the easing, so the way back follows the same curve in reverse: 0.25 of
    // an odd round is shown as 0.75.
    if (loop == Loop::Yoyo && std::fmod(round, 2.0f) == 1) t = 1 - t;
    t = curve ? curve(t) : Evaluate(ease, t);
    if (steps.empty())
        apply(t);
    else
        PlaySteps(t * seconds);
}

// Plays what lies between the last time and this one. Forwards, a step begun but not done is
// applied, and at its end it is marked done, so a call is not repeated in the same pass.
// Backwards, the steps crossed are opened again and their tweens rewound, but calls don't run.
void TweenState::PlaySteps(float now) {
    const float before = std::exchange(_now, now);
    const bool back = now < before;
    for (size_t i = 0; i < steps.size() && !ended; ++i) {
        // Backwards, the last step comes first, so that of several tweens on the same value the
        // earliest one has the final word.
        TweenStep& step = steps[back ? steps.size() - 1 - i : i];
        const float end = step.End();
        // Going back, this passes over steps that had not begun yet and those that still lie
        // wholly behind.
        if (back ? before < step.at || (now >= end && now > step.at) : step.done || now < step.at) continue;
        step.done = !back && now >= end;
        if (step.tween) {
            if (step.tween->ended) continue;  // with its owner
            step.tween->Apply(step.done ? step.tween->Length() : std::max(now - step.at, 0.0f));
            // Called directly and not moved out as in End, because a looping sequence completes
            // this tween once each round.
            if (step.done && !step.tween->ended && step.tween->completed) step.tween->completed();
        } else if (!back) {
            step.action();
        }
    }
}

// Joins the same owner's list, so the tween inside a sequence still ends with its own owner.
// Speed, id, target and unscaled stay behind: within a sequence those of the whole count. The
// delay is left to Insert.
void TweenState::TakeFrom(TweenState& other) {
    if (other.HasOwner()) InsertBefore(other);
    apply = std::move(other.apply);
    steps = std::move(other.steps);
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

// Takes a spare state if there is one. Its serial was already raised by Recycle, so handles from
// its earlier use don't match. `apply` is first called in a later Step, which leaves time to set
// ease, delay and the rest.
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
    // The count is taken beforehand, so tweens started by a callback wait for the next step.
    // States are held by pointer, so the reference survives growth of the vector.
    for (size_t i = 0, count = _running.size(); i < count; ++i) {
        TweenState& tween = *_running[i];
        if (tween.ended || tween.paused) continue;
        // Speed also acts on the delay: a delay of 1 s at speed 2 is over after 0.5 s.
        tween.time += (tween.unscaled ? clock.realDelta : clock.delta) * tween.speed;
        float at = tween.time - tween.delay;
        if (at < 0) continue;
        if (at >= tween.Length())
            End(tween, true);
        else
            Log::Guard("a tween", [&] { tween.Apply(at); });
    }
    // Ended states are cleared away after the loop, since callbacks up the stack may still be
    // using them. The size is read anew in each pass, so tweens started by woken tasks are kept
    // too.
    size_t kept = 0;
    for (size_t i = 0; i < _running.size(); ++i) {  // a woken task may start new ones
        if (_running[i]->ended)
            Recycle(std::move(_running[i]));
        else
            _running[kept++] = std::move(_running[i]);
    }
    _running.resize(kept);
}

// Completing shows the final value first; `completing` stops a callback that asks for completion
// again from coming back here. Killing leaves the value where it is. An endless tween has no final
// value and just ends.
void Motion::End(TweenState& tween, bool complete) {
    if (tween.ended || (complete && std::exchange(tween.completing, true))) return;
    if (complete && std::isfinite(tween.Length()))
        Log::Guard("a tween", [&] { tween.Apply(tween.Length()); });
    if (tween.ended) return;  // by what it did last
    // Marked as ended and taken from its owner before `completed` runs, so that the action finds
    // the tween gone and can start another. A killed tween's action is dropped unused.
    tween.ended = true;
    tween.Leave();
    if (auto completed = std::move(tween.completed); complete && completed) Log::Guard("a tween", completed);
}

// Goes by index up to the first count, because actions may add tweens. Entries can be null when a
// task woken during the sweep in Step gets here.
template <class Match, class Action>
bool Motion::ForEach(Match match, Action action) {
    bool any = false;
    for (size_t i = 0, count = _running.size(); i < count; ++i) {
        if (!_running[i] || _running[i]->ended || !match(*_running[i])) continue;
        any = true;
        action(*_running[i]);
    }
    return any;
}

// The content must move before End, which would drop `completed`. The old state is then ended
// without a callback, so handles to it go dead.
std::unique_ptr<TweenState> Motion::Release(TweenState& tween) {
    auto released = std::make_unique<TweenState>();
    released->TakeFrom(tween);
    End(tween, false);
    return released;
}

// Clears the functions, which frees what they captured, and raises the serial so that old handles
// no longer match.
void Motion::Recycle(std::unique_ptr<TweenState> tween) {
    uint32_t serial = tween->serial + 1;
    Link waiting;
    // The waiting tasks move to a local list, because the state is free for reuse before they run,
    // and the first of them may already start a tween in it and wait for that.
    waiting.Take(tween->waiting);
    tween->apply = nullptr;
    tween->steps.clear();
    tween->curve = nullptr;
    tween->completed = nullptr;
    tween->id.clear();
    tween->delay = tween->time = 0;
    tween->speed = 1;
    tween->loops = 1;
    tween->ease = Ease::OutQuad;
    tween->loop = Loop::Restart;
    tween->unscaled = tween->paused = tween->completing = false;
    tween->_round = tween->_now = 0;
    tween->serial = serial;
    _free.push_back(std::move(tween));
    while (waiting.Linked()) {
        auto* waiter = static_cast<Tween::Awaiter*>(waiting.next);
        // Unlinked before it resumes, since the awaiter may be gone once its task goes on.
        waiter->Unlink();
        waiter->task->Resume();
    }
}

// States go back to the spare list and are not freed while Motion lives, so the serial can be read
// even through an old handle.
TweenState* Tween::Find() const {
    return _state && _state->serial == _serial && !_state->ended ? _state : nullptr;
}

// On a dead handle a setter does nothing and still returns it, so chains need no checks.
#define ORVEX_SET(change)             \
    if (TweenState* tween = Find()) { \
        change;                       \
    }                                 \
    return *this

Tween& Tween::SetEase(Ease ease) { ORVEX_SET(tween->ease = ease); }
// A curve wins over an Ease, even over one that is set later.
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

// Recycle empties this list after a kill as well as after completion, so the task goes on in both
// cases, during the sweep of a Step.
void Tween::Awaiter::Start(TaskPromise& waiter) {
    task = &waiter;
    InsertBefore(state->waiting);
}

static auto WithId(std::string_view id) {
    return [id](const TweenState& tween) { return tween.id == id; };
}
static auto WithTarget(const void* target) {
    return [target](const TweenState& tween) { return tween.target == target; };
}

// Tweens that completion actions start under the same id are left running, since ForEach stops at
// its first count.
static void EndAll(const auto& match, bool complete) {
    Current().ForEach(match, [complete](TweenState& tween) { Current().End(tween, complete); });
}

void KillTweens(std::string_view id) { EndAll(WithId(id), false); }
// The target is the owner unless SetTarget has named another.
void KillTweensOf(const void* target) { EndAll(WithTarget(target), false); }
void CompleteTweens(std::string_view id) { EndAll(WithId(id), true); }
void CompleteTweensOf(const void* target) { EndAll(WithTarget(target), true); }
bool AnyTweens(std::string_view id) {
    return Current().ForEach(WithId(id), [](TweenState&) {});
}
bool AnyTweensOf(const void* target) {
    return Current().ForEach(WithTarget(target), [](TweenState&) {});
}
void SetTweenSpeed(std::string_view id, float factor) {
    Current().ForEach(WithId(id), [factor](TweenState& tween) { tween.speed = factor; });
}

Tween Animate(Owner& owner, float seconds, std::function<void(float)> apply) {
    return Current().Start(owner, seconds, std::move(apply));
}

namespace {

// Adds the same way to the present value, whatever else changes it.
template <class Add>
Tween ChangeBy(Node& node, glm::vec3 by, float seconds, Add add) {
    // Each call adds just the share that is new: by 10, going from t = 0.25 to 0.6, adds 3.5.
    // Several such tweens on one node therefore add up.
    return Animate(node, seconds, [&node, by, add, before = 0.0f](float t) mutable {
        add(node, by * (t - std::exchange(before, t)));
    });
}

// Swings that come to rest at 0.
auto Punch(glm::vec3 by, int vibrato, float elasticity) {
    return [=](float t) {
        float wave = std::sin(t * glm::pi<float>() * static_cast<float>(vibrato));
        if (wave < 0) wave *= elasticity;
        return by * wave * (1 - t);
    };
}

// From side to side, each time as far as chance has it; the same chance every time.
auto Shake(glm::vec3 strength, float seconds, int vibrato, float randomness, bool fadeOut) {
    // At least two, so that one extreme lies between the resting ends: vibrato 10 over 0.5 s gives
    // 5 swings.
    const float swings = std::max(2.0f, std::round(static_cast<float>(vibrato) * seconds));
    return [=](float t) {
        auto extreme = [=](float swing) {
            if (swing <= 0 || swing >= swings) return glm::vec3(0);
            glm::vec3 chance = glm::fract(glm::sin(swing * glm::vec3(12.9898f, 78.233f, 37.719f)) * 43758.5f);
            // Randomness is an angle: at 0 each swing has full strength, at 90 chance scales it to
            // anything between 0 and 1. When fading, swing 2 of 5 keeps 0.6 of that.
            glm::vec3 far = strength * glm::cos(glm::radians(randomness) * chance);
            if (fadeOut) far *= 1 - swing / swings;
            return std::fmod(swing, 2.0f) == 1 ? far : -far;
        };
        const float swing = std::floor(t * swings);
        return glm::mix(extreme(swing), extreme(swing + 1), t * swings - swing);
    };
}

// Around the value that the node has when the tween begins.
template <class Offset>
Tween Swing(Node& node, float seconds, const glm::vec3& (Node::*get)() const,
            void (Node::*set)(const glm::vec3&), Offset offset) {
    // The rest value is read at the first call, so a delay or earlier steps of a sequence have
    // already had their effect. Linear, because the offset has its own shape, which the default
    // ease would distort.
    return Animate(node, seconds,
                   [&node, get, set, offset, rest = std::optional<glm::vec3>()](float t) mutable {
                       if (!rest) rest = (node.*get)();
                       (node.*set)(*rest + offset(t));
                   })
        .SetEase(Ease::Linear);
}
template <class Offset>
Tween SwingRotation(Node& node, float seconds, Offset offset) {
    return Animate(node, seconds,
                   [&node, offset, rest = std::optional<glm::quat>()](float t) mutable {
                       if (!rest) rest = node.LocalRotation();
                       node.SetLocalRotation(*rest * FromEuler(offset(t)));
                   })
        .SetEase(Ease::Linear);
}

}  // namespace

Tween MoveLocal(Node& node, glm::vec3 to, float seconds) {
    return AnimateTo(node, to, seconds, &Node::LocalPosition, &Node::SetLocalPosition);
}
Tween Move(Node& node, glm::vec3 to, float seconds) {
    return AnimateTo(node, to, seconds, &Node::Position, &Node::SetPosition);
}
Tween Scale(Node& node, glm::vec3 to, float seconds) {
    return AnimateTo(node, to, seconds, &Node::LocalScale, &Node::SetLocalScale);
}
// Goes from the rotation found at the first call by the shorter way round. For a full turn use
// RotateLocalBy, which adds the degrees bit by bit.
Tween RotateLocal(Node& node, glm::quat to, float seconds) {
    return Animate(node, seconds, [&node, to, from = std::optional<glm::quat>()](float t) mutable {
        if (!from) from = node.LocalRotation();
        node.SetLocalRotation(glm::slerp(*from, to, t));
    });
}

Tween MoveLocalBy(Node& node, glm::vec3 by, float seconds) {
    return ChangeBy(node, by, seconds,
                    [](Node& n, glm::vec3 step) { n.SetLocalPosition(n.LocalPosition() + step); });
}
Tween MoveBy(Node& node, glm::vec3 by, float seconds) {
    return ChangeBy(node, by, seconds, [](Node& n, glm::vec3 step) { n.SetPosition(n.Position() + step); });
}
Tween RotateLocalBy(Node& node, glm::vec3 degrees, float seconds) {
    return ChangeBy(node, degrees, seconds,
                    [](Node& n, glm::vec3 step) { n.SetLocalRotation(n.LocalRotation() * FromEuler(step)); });
}

Tween PunchPosition(Node& node, glm::vec3 by, float seconds, int vibrato, float elasticity) {
    return Swing(node, seconds, &Node::LocalPosition, &Node::SetLocalPosition,
                 Punch(by, vibrato, elasticity));
}
Tween PunchScale(Node& node, glm::vec3 by, float seconds, int vibrato, float elasticity) {
    return Swing(node, seconds, &Node::LocalScale, &Node::SetLocalScale, Punch(by, vibrato, elasticity));
}
Tween PunchRotation(Node& node, glm::vec3 degrees, float seconds, int vibrato, float elasticity) {
    return SwingRotation(node, seconds, Punch(degrees, vibrato, elasticity));
}
Tween ShakePosition(Node& node, glm::vec3 strength, float seconds, int vibrato, float randomness,
                    bool fadeOut) {
    return Swing(node, seconds, &Node::LocalPosition, &Node::SetLocalPosition,
                 Shake(strength, seconds, vibrato, randomness, fadeOut));
}
Tween ShakeRotation(Node& node, glm::vec3 degrees, float seconds, int vibrato, float randomness,
                    bool fadeOut) {
    return SwingRotation(node, seconds, Shake(degrees, seconds, vibrato, randomness, fadeOut));
}

// Killing the returned tween drops the action; completing it runs the action at once.
Tween DelayedCall(Owner& owner, float seconds, std::function<void()> action) {
    return Sequence(owner).Interval(seconds).Call(std::move(action)).Run();
}

Sequence::Sequence(Owner& owner) : _owner(owner) {}
Sequence::~Sequence() = default;

// Takes the tween over, so its handle is dead afterwards; one that is already dead adds nothing.
// Its delay becomes part of the position: at 1 with a delay of 0.5 and a length of 2 it runs from
// 1.5 to 3.5.
Sequence& Sequence::Insert(float at, Tween tween) {
    if (TweenState* state = tween.Find()) {
        at += state->delay;
        _steps.push_back({at, Current().Release(*state)});
        _end = std::max(_end, _steps.back().End());
    }
    return *this;
}
// `_last` remembers where this one starts, so that Join can start beside it. After Append of 1 s
// and Join of 2 s, the next Append begins at 2.
Sequence& Sequence::Append(Tween tween) {
    _last = _end;
    return Insert(_last, tween);
}
Sequence& Sequence::Join(Tween tween) { return Insert(_last, tween); }
Sequence& Sequence::Interval(float seconds) {
    // A Join after a pause starts at the end of the pause.
    _last = _end += seconds;
    return *this;
}
// Takes no time and leaves `_last` alone, so a following Join still goes with the tween before it.
Sequence& Sequence::Call(std::function<void()> action) {
    _steps.push_back({_end, nullptr, std::move(action)});
    return *this;
}

Tween Sequence::Run() {
    // Steps at the same time keep the order in which they were added.
    std::stable_sort(_steps.begin(), _steps.end(), [](auto& a, auto& b) { return a.at < b.at; });
    // The empty function is there for a sequence without steps, where Show calls it. Linear keeps
    // the steps at their own times. The steps are moved out, so a Sequence can be run once.
    Tween whole = Animate(_owner, _end, [](float) {}).SetEase(Ease::Linear);
    whole._state->steps = std::move(_steps);
    return whole;
}

}  // namespace Engine
