#pragma once

#include "engine/core/Component.h"
#include "engine/motion/Clip.h"

namespace Engine {

// Plays the clips that are described for its host (see ClipLibrary), one state a layer. A state that nobody
// described is a short clip that ends with the event "<state>Finished"; a trigger that leads nowhere plays
// the state of its name. While switched off it moves only by Step.
class Animator : public Component {
public:
    // From the start, or when running backwards from the end; or from a part of its length.
    void Play(std::string_view state, int layer = 0, std::optional<float> normalizedTime = {});
    // Goes on when the state has ended, was left or can't move any more.
    Task<> PlayToEnd(std::string state);

    const std::string& State(int layer = 0) const;  // empty before the first
    // 1 at the end; a looping state goes on counting.
    float NormalizedTime(int layer = 0) const;
    float Length(int layer = 0) const;

    void SetFloat(std::string_view name, float value) { Parameter(name) = value; }
    void SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    float GetFloat(std::string_view name) const;
    int GetInteger(std::string_view name) const { return static_cast<int>(GetFloat(name)); }
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
    void SetTrigger(std::string_view name);  // set until a transition takes it
    void ResetTrigger(std::string_view name) { SetFloat(name, 0); }

    void Step(float seconds);
    void Rebind();  // all parameters 0; the next step begins with the start state
    void UseClips(const ClipSet& clips);

    float speed = 1;
    bool unscaled = false;
    bool movedByOthers = false;  // they call Step while it is switched off
    bool keepStateOnDisable = false;

    // Runs with the event's text: `animator.Event("LoadCard").Add(*this, &CardView::LoadCard);`
    HandlerList<const std::string&>& Event(std::string_view name);
    HandlerList<const std::string&, int> stateEntered, stateExited;  // state and layer

    void OnUpdate() override;
    void OnDisable() override;

private:
    struct Layer {
        const Clip* clip = nullptr;
        ClipPose pose;
        float time = 0;
        int rounds = 0;
        size_t passed = 0;  // events that lie behind
        uint32_t entered = 0;
        std::vector<const Clip::Event*> dueSounds;  // that wait for their step
        bool sounded = false;                       // in this step
    };

    const ClipSet& Clips();
    const Clip& FindClip(std::string_view state);
    const Layer* At(int layer) const;
    float& Parameter(std::string_view name);
    bool Holds(const ClipSet::Transition& transition) const;
    void TakeTransition(int layer);
    float Rate(const Clip& clip) const;
    void PlaySound(Layer& layer, const Clip::Event& event);
    void Advance(int layer, float seconds);

    Inject<ClipLibrary> _library{Need::Optional};
    const ClipSet* _clips = nullptr;
    Ref<Node> _animated;
    std::vector<Layer> _layers;
    uint32_t _entries = 0;
    std::vector<std::pair<std::string, float>> _parameters;
    std::vector<std::string> _triggers;
    std::map<std::string, Clip, std::less<>> _undescribed;
    std::map<std::string, HandlerList<const std::string&>, std::less<>> _events;
};

}  // namespace Engine
