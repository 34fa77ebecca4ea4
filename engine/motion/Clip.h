#pragma once

#include <glm/vec4.hpp>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "engine/core/Scoped.h"
#include "engine/device/Files.h"
#include "engine/device/TypeFiles.h"
#include "engine/motion/Ease.h"

namespace Engine {

class Node;

// What an animation does: events at given times, and parts that change on the way.
struct Clip {
    static constexpr float kDefaultLength = 0.3f;

    struct Event {
        float time = 0;    // when it begins
        float length = 0;  // how long it holds, for timelines
        std::string name, text;
        std::shared_ptr<const nlohmann::json> data;  // the event as it stands in the file, or null
    };
    enum class Property : uint8_t { Alpha, Position, Scale, Rotation, Color };
    struct Track {
        std::string part;  // a node below the one with the described component; empty: that itself
        Property property = Property::Alpha;
        glm::vec4 from{0}, to{0};  // rotations in degrees
        float start = 0, end = 0;
        Ease ease = Ease::OutQuad;
    };

    std::string name;
    float length = kDefaultLength;
    bool loop = false;
    bool justOnePerFrame = true;  // of several "AudioEvent" that are due together, one a step is heard
    std::string next;             // the state that follows at its end
    std::string speedParameter;   // multiplies the speed
    std::vector<Event> events;    // by time
    std::vector<Event> enterSounds, exitSounds;  // of an animator's state, once each time
    std::vector<Track> tracks;
};

// The clips of one class of objects and the ways between them.
struct ClipSet {
    struct Transition {
        std::string from;  // empty: any other state
        std::string to;
        std::string parameter;
        char comparison = '>';  // or '<' or '='
        float value = 0;
    };
    std::string start;
    std::vector<Clip> clips;
    std::vector<Transition> transitions;

    const Clip* Find(std::string_view name) const;
};

// Parts that fade or take a colour: canvas groups, pictures, texts.
class AnimatedLook {
public:
    virtual ~AnimatedLook() = default;
    virtual void AnimateAlpha(float) {}
    virtual void AnimateColor(const glm::vec4&) {}
};

// An event named "PlayAudioEvent" or "StopAudioEvent" starts or ends the sound in its text. "AudioEvent"
// posts its text on the node itself, after its "delay" in real seconds, with its switches set there:
// {"name": "AudioEvent", "text": "play_dm_dice_hit", "switch": {"dm_dice_hit_type": "water"}, "delay": 0.5}.
// Other events are left alone.
void PlaySoundOf(const Clip::Event& event, Node& node);

// Shows the tracks of a clip on the parts below a node.
class ClipPose {
public:
    void Bind(Node& host, const Clip& clip);
    void Show(float time);

private:
    const Clip* _clip = nullptr;
    std::vector<Ref<Node>> _parts;
};

// Clips as data: `clips/ResultsScreen.json` in the shipped folder, or below, animates every ResultsScreen
// (see TypeFiles).
//
//   { "start": "Idle",
//     "clips": {
//       "Idle": {"loop": true, "length": 2},
//       "Show": {"length": 0.5, "next": "Idle",
//                "events": [{"at": 0.2, "name": "PlayAudioEvent", "text": "whoosh"}, {"name": "Shown"}],
//                "tracks": [{"part": "panel", "property": "Scale", "from": 0.5, "to": 1, "end": 0.3,
//                            "ease": "OutBack"}]}},
//     "transitions": [{"from": "Idle", "to": "Hide", "when": "!IsOpen"}, {"to": "Jump", "when": "Speed>2"}] }
//
// Events and tracks without a time end with the clip. A sound may also come "at" "enter" or "exit": once,
// when an animator comes into the state or leaves it.
class ClipLibrary : public Service {
public:
    struct Found {
        const ClipSet& clips;
        Node& node;  // the one they animate
    };
    // The clips of the nearest component, on the node or above it, that has some; else none, for the node
    // itself.
    Found For(Node& host);
    const ClipSet* Find(const std::string& name);  // null when there is no such file
    void Add(const std::string& name, const nlohmann::json& content);
    void OnCreate() override;

private:
    const ClipSet* Of(const std::type_info& type);

    Inject<Files> _files{Need::Optional};
    std::optional<TypeFiles> _described;
    std::map<std::string, std::unique_ptr<ClipSet>> _sets;
    std::unordered_map<std::type_index, const ClipSet*> _ofType;
};

}  // namespace Engine
