#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Task.h"
#include "engine/motion/Ease.h"

namespace Engine {

class Node;
class Motion;
struct TweenState;
struct TweenStep;

enum class Loop : uint8_t { Restart, Yoyo };

// A value on its way. It starts in the next frame, belongs to its owner and can be awaited: a task goes on
// when the tween has ended, be it completed or killed.
class Tween {
public:
    Tween() = default;

    Tween& SetEase(Ease ease);
    Tween& SetEase(std::function<float(float)> curve);
    Tween& SetDelay(float seconds);
    Tween& SetLoops(int count, Loop kind = Loop::Restart);  // -1: for ever
    Tween& SetId(std::string_view id);
    Tween& SetTarget(const void* target);  // what Kill and Complete find it by; the owner at first
    Tween& SetUnscaled();                  // runs on real time
    Tween& SetSpeed(float factor);
    Tween& OnComplete(std::function<void()> action);

    bool Running() const { return Find(); }
    void Kill();
    void Complete();  // jumps to its end; OnComplete runs, unless set to null before
    void Pause(bool paused = true);

    struct Awaiter : Link {
        explicit Awaiter(TweenState* state) : state(state) {}
        bool await_ready() const { return !state; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> waiter) {
            Start(waiter.promise());
        }
        void await_resume() const {}
        void Start(TaskPromise& waiter);
        TweenState* state;
        TaskPromise* task = nullptr;
    };
    Awaiter operator co_await() const { return Awaiter(Find()); }

private:
    friend class Motion;
    friend class Sequence;
    Tween(TweenState* state, uint32_t serial) : _state(state), _serial(serial) {}
    TweenState* Find() const;
    TweenState* _state = nullptr;
    uint32_t _serial = 0;
};

// Calls `apply` with values from 0 to 1, exactly 1 at the end.
Tween Animate(Owner& owner, float seconds, std::function<void(float)> apply);

template <class T, class F>
Tween Animate(Owner& owner, T from, T to, float seconds, F apply) {
    return Animate(owner, seconds,
                   [from, to, apply = std::move(apply)](float t) mutable { apply(from + (to - from) * t); });
}

// From the value that the object has when the tween begins, through its own operations:
// `AnimateTo(*_panel, 1.f, 0.3f, &Element::Alpha, &Element::SetAlpha)`.
template <class Object, class T, class Get, class Set>
Tween AnimateTo(Object& object, T to, float seconds, Get get, Set set) {
    return Animate(object, seconds, [&object, to, get, set, from = std::optional<T>()](float t) mutable {
        if (!from) from = std::invoke(get, object);
        std::invoke(set, object, *from + (to - *from) * t);
    });
}

Tween MoveLocal(Node& node, glm::vec3 to, float seconds);
Tween Move(Node& node, glm::vec3 to, float seconds);
Tween Scale(Node& node, glm::vec3 to, float seconds);
Tween RotateLocal(Node& node, glm::quat to, float seconds);
// By that much, together with other moves of the same node; also several turns.
Tween MoveLocalBy(Node& node, glm::vec3 by, float seconds);
Tween MoveBy(Node& node, glm::vec3 by, float seconds);
Tween RotateLocalBy(Node& node, glm::vec3 degrees, float seconds);
// Swings around the value at its beginning and comes to rest in it.
Tween PunchPosition(Node& node, glm::vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchScale(Node& node, glm::vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween PunchRotation(Node& node, glm::vec3 degrees, float seconds, int vibrato = 10, float elasticity = 1);
// So many swings a second; with randomness, up to 90 degrees, some are smaller.
Tween ShakePosition(Node& node, glm::vec3 strength, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(Node& node, glm::vec3 degrees, float seconds, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
// With loops, every so many seconds.
Tween DelayedCall(Owner& owner, float seconds, std::function<void()> action);

// By id, or by target.
void KillTweens(std::string_view id);
void KillTweensOf(const void* target);
void CompleteTweens(std::string_view id);
void CompleteTweensOf(const void* target);
bool AnyTweens(std::string_view id);
bool AnyTweensOf(const void* target);
void SetTweenSpeed(std::string_view id, float factor);

// Tweens in order: `Sequence(*this).Append(a).Join(b).Interval(0.5f).Call(f).Run()`. Tweens that
// are given to it move only with it. Rounds of a loop begin with everything as it was at first; there and
// back, actions run on the way there.
class Sequence {
public:
    explicit Sequence(Owner& owner);
    ~Sequence();
    Sequence& Append(Tween tween);
    Sequence& Join(Tween tween);  // together with the last one appended
    Sequence& Insert(float at, Tween tween);
    Sequence& Interval(float seconds);
    Sequence& Call(std::function<void()> action);
    float Length() const { return _end; }

    // The whole as one tween, for loops, ids and waiting.
    Tween Run();

private:
    Owner& _owner;
    std::vector<TweenStep> _steps;
    float _last = 0, _end = 0;
};

}  // namespace Engine
