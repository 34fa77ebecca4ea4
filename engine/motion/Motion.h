#pragma once

#include <memory>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/motion/Tween.h"

namespace Engine {

struct TweenStep;

struct TweenState final : Owned {
    void OnOwnerEnded() override { ended = true; }
    float Length() const {
        return loops < 0 ? std::numeric_limits<float>::infinity() : seconds * static_cast<float>(loops);
    }
    ~TweenState() override;
    // Shows the value at that time since the start, loops included.
    void Apply(float at);
    // What it does, and its owner.
    void TakeFrom(TweenState& other);

    std::function<void(float)> apply;
    std::vector<TweenStep> steps;  // of a sequence, in place of `apply`
    std::function<float(float)> curve;
    std::function<void()> completed;
    std::string id;
    const void* target = nullptr;
    float seconds = 0, delay = 0, time = 0, speed = 1;
    int loops = 1;
    uint32_t serial = 0;
    Ease ease = Ease::OutQuad;
    Loop loop = Loop::Restart;
    bool unscaled = false, paused = false, ended = true;
    bool completing = false;
    Link waiting;

private:
    friend class Motion;
    void Show(float t, float round);
    void PlaySteps(float now);
    float _round = 0, _now = 0;  // how far the steps have come
};

struct TweenStep {
    float End() const { return tween ? at + tween->Length() : at; }
    float at = 0;
    std::unique_ptr<TweenState> tween;  // or an action
    std::function<void()> action;
    bool done = false;
};

// Steps all tweens of a frame loop.
class Motion : public FramePart {
public:
    static Motion& Of(FrameLoop& loop);
    ~Motion() override;
    Tween Start(Owner& owner, float seconds, std::function<void(float)> apply);
    void Step(const Clock& clock) override;
    // True if there were any.
    template <class Match, class Action>
    bool ForEach(Match match, Action action);
    void End(TweenState& tween, bool complete);
    // Takes a tween's content out of the frame, for a sequence that steps it. The tween itself stays here:
    // whoever had it before may still ask for it.
    std::unique_ptr<TweenState> Release(TweenState& tween);
    size_t Running() const { return _running.size(); }

private:
    void Recycle(std::unique_ptr<TweenState> tween);
    std::vector<std::unique_ptr<TweenState>> _running, _free;
};

}  // namespace Engine
