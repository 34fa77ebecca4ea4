/*
 * Turns JSON descriptions into clips, finds those that belong to a node, and puts them into effect
 * as poses and sounds. ClipLibrary::For walks from a node upwards and asks for the clips of each
 * component's type; Of leads from the type to a name, Find from the name to a set, and Add reads
 * the file when that name is first needed. Results are cached by type and by name, misses
 * included. Poses and animators point into these sets, which the library owns.
 */
#include "engine/motion/Clip.h"

#include <nlohmann/json.hpp>

#include "engine/audio/Audio.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "engine/render/Color.h"

namespace Engine {

using Json = nlohmann::json;

ENUM_NAMES(Clip::Property, Alpha, Position, Scale, Rotation, Color)

namespace {

// A missing key gives the fallback, but an unknown word throws, which Add reports with the file's
// name.
template <class E>
E ReadEnum(const Json& object, const char* key, E fallback) {
    if (!object.contains(key)) return fallback;
    auto text = object[key].get<std::string>();
    auto value = ParseEnum<E>(text);
    if (!value) throw std::invalid_argument("unknown " + std::string(key) + " \"" + text + "\"");
    return *value;
}

// A single number fills all four components, so 0.5 is an even scale and also an alpha, which is
// read from x. A list that is too short is filled up from (0, 0, 0, 1): [1, 2] becomes (1, 2, 0,
// 1).
glm::vec4 ReadValue(const Json& value) {
    if (value.is_number()) return glm::vec4(value.get<float>());
    if (value.is_string()) {
        if (auto color = ParseColor(value.get<std::string>())) return *color;
        throw std::invalid_argument("unknown color " + value.dump());
    }
    glm::vec4 result(0, 0, 0, 1);
    for (size_t i = 0; i < value.size() && i < 4; ++i) result[static_cast<int>(i)] = value[i].get<float>();
    return result;
}

Clip ReadClip(const std::string& name, const Json& from) {
    Clip clip;
    clip.name = name;
    // Kept above 0 because NormalizedTime divides by the length.
    clip.length = std::max(from.value("length", Clip::kDefaultLength), 0.001f);
    clip.loop = from.value("loop", false);
    clip.justOnePerFrame = from.value("justOnePerFrame", true);
    clip.next = from.value("next", "");
    clip.speedParameter = from.value("speed", "");
    for (const Json& event : from.value("events", Json::array())) {
        // A time past the end is pulled back to it: 5 in a clip of 0.5 s becomes 0.5. "enter" and
        // "exit" go to lists of their own, outside the clip's time.
        const Json at = event.value("at", Json(clip.length));
        const bool enters = at == "enter", exits = at == "exit";
        auto& events = enters ? clip.enterSounds : exits ? clip.exitSounds : clip.events;
        events.push_back({enters || exits ? 0 : std::clamp(at.get<float>(), 0.0f, clip.length),
                          event.value("length", 0.0f), event.value("name", ""), event.value("text", ""),
                          std::make_shared<Json>(event)});
    }
    // Animator counts passed events by index and so needs them in order of time; events at the
    // same time stay in the order of the file.
    std::stable_sort(clip.events.begin(), clip.events.end(),
                     [](auto& a, auto& b) { return a.time < b.time; });
    for (const Json& track : from.value("tracks", Json::array()))
        clip.tracks.push_back({track.value("part", ""), ReadEnum(track, "property", Clip::Property::Alpha),
                               ReadValue(track.value("from", Json(0))), ReadValue(track.value("to", Json(1))),
                               track.value("start", 0.0f), track.value("end", clip.length),
                               ReadEnum(track, "ease", Ease::OutQuad)});
    return clip;
}

// "Speed>2" becomes Speed, '>' and 2; "!IsOpen" becomes IsOpen, '=' and 0; a plain "IsOpen" keeps
// the defaults and means above 0. "Speed>=2" throws, since "=2" is no number. Spaces before the
// sign would stay in the parameter's name.
ClipSet::Transition ReadTransition(const Json& from) {
    ClipSet::Transition transition{from.value("from", ""), from.at("to"), from.at("when")};
    std::string& when = transition.parameter;
    if (when.starts_with('!')) {
        when.erase(0, 1);
        transition.comparison = '=';
    } else if (size_t at = when.find_first_of("<>="); at != when.npos) {
        transition.comparison = when[at];
        transition.value = std::stof(when.substr(at + 1));
        when.erase(at);
    }
    return transition;
}

}  // namespace

const Clip* ClipSet::Find(std::string_view name) const {
    for (const Clip& clip : clips)
        if (clip.name == name) return &clip;
    return nullptr;
}

// Event and data are taken by value, since they must last through the delay. The switches are set
// after it and just before the post, so that they apply to this sound.
static Task<> PostOn(Node& node, Audio& audio, std::string event, std::shared_ptr<const Json> data) {
    if (const float delay = data ? data->value("delay", 0.0f) : 0; delay > 0) co_await RealSeconds(delay);
    if (data && data->contains("switch"))
        for (auto& [group, value] : (*data)["switch"].items())
            audio.SetSwitch(group, value.get<std::string>(), &node);
    audio.Post(event, &node);
}

// Without an Audio service nothing is heard. The text "whoosh" is posted as "play_whoosh" or
// "stop_whoosh", while an "AudioEvent" posts its text unchanged.
void PlaySoundOf(const Clip::Event& event, Node& node) {
    auto* audio = node.Scope().Find<Audio>();
    if (!audio) return;
    if (event.name == "PlayAudioEvent") audio->Post("play_" + event.text);
    if (event.name == "StopAudioEvent") audio->Post("stop_" + event.text);
    if (event.name == "AudioEvent") PostOn(node, *audio, event.text, event.data);
}

// Keeps one part for each track under the same index, and a pointer to the clip, which must
// outlive the pose.
void ClipPose::Bind(Node& host, const Clip& clip) {
    _clip = &clip;
    _parts.clear();
    for (const Clip::Track& track : clip.tracks)
        _parts.emplace_back(track.part.empty() ? &host : host.Find(track.part));
}

void ClipPose::Show(float time) {
    for (size_t i = 0; i < _parts.size(); ++i) {
        const Clip::Track& track = _clip->tracks[i];
        Node* part = _parts[i].Get();
        // Before its start a track leaves the part alone, so that an earlier track on the same
        // property can still hold it.
        if (!part || time < track.start) continue;
        // The divisor is above 0, because the time lies from start up to but not including end.
        // With start 0.1, end 0.3 and time 0.2, t is 0.5; OutQuad makes it 0.75, and a scale from
        // 0.5 to 1 stands at 0.875.
        float t = time >= track.end ? 1 : (time - track.start) / (track.end - track.start);
        glm::vec4 value = glm::mix(track.from, track.to, Evaluate(track.ease, t));
        switch (track.property) {
            case Clip::Property::Position:
                part->SetLocalPosition(value);
                break;
            case Clip::Property::Scale:
                part->SetLocalScale(value);
                break;
            case Clip::Property::Rotation:
                part->SetLocalRotation(FromEuler(value));
                break;
            case Clip::Property::Alpha:
                if (auto* look = part->Get<AnimatedLook>()) look->AnimateAlpha(value.x);
                break;
            case Clip::Property::Color:
                if (auto* look = part->Get<AnimatedLook>()) look->AnimateColor(value);
                break;
        }
    }
}

void ClipLibrary::OnCreate() {
    if (_files) _described.emplace(_files->Shipped() / "clips");
}

ClipLibrary::Found ClipLibrary::For(Node& host) {
    for (Node* node = &host; node; node = node->Parent())
        for (const Component* component : node->Components()) {
            const std::type_info& type = typeid(*component);
            auto known = _ofType.find(type);
            if (known == _ofType.end()) {
                // Looked up before the entry is made, because Add may clear the map on the way.
                // Null is stored too, so a type without clips is searched for once.
                const ClipSet* clips = Of(type);  // a new file empties the map
                known = _ofType.emplace(type, clips).first;
            }
            if (known->second) return {*known->second, *node};
        }
    static const ClipSet kNone;
    return {kNone, host};
}

const ClipSet* ClipLibrary::Of(const std::type_info& type) {
    if (const auto* file = _described ? _described->Find(type) : nullptr) return Find(file->path.stem());
    const std::string name = ShortTypeName(type);
    // A file of this name that was not found for the type belongs to another type with the same
    // short name. Without such a file, the name can still lead to a set that code has added.
    const bool isAnothers = _described && _described->Find(name);
    return isAnothers ? nullptr : Find(name);
}

const ClipSet* ClipLibrary::Find(const std::string& name) {
    auto known = _sets.find(name);
    if (known != _sets.end()) return known->second.get();
    const auto* file = _described ? _described->Find(name) : nullptr;
    if (file && file->content->is_object()) Add(name, *file->content);
    // For an unknown name this stores a null entry, which answers the next call at once; a later
    // Add replaces it.
    return _sets[name].get();
}

void ClipLibrary::Add(const std::string& name, const Json& content) {
    auto set = std::make_unique<ClipSet>();
    try {
        set->start = content.value("start", "");
        for (auto& [clip, described] : content.at("clips").items())
            set->clips.push_back(ReadClip(clip, described));
        for (const Json& transition : content.value("transitions", Json::array()))
            set->transitions.push_back(ReadTransition(transition));
    } catch (const std::exception& mistake) {
        // What was read before the mistake is kept, so a broken transition still leaves all clips
        // usable.
        Log::Error("clips/" + name + ".json: " + mistake.what());
    }
    _sets[name] = std::move(set);
    // Cached answers may be null or point to the set that was just replaced and freed.
    _ofType.clear();
}

}  // namespace Engine
