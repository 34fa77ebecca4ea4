/*
 * Plays sounds that JSON banks describe as layers of notes. Post finds a sound by its event name,
 * Choose picks the recipe that fits the node's switch or the global state, and Start enters its
 * layers. OnUpdate then keeps handing the speaker the notes that are due soon, through Continue.
 * Without a speaker the sounds are still timed by the clock, so IsPlaying answers all the same.
 */
#include "engine/audio/Audio.h"

#include <nlohmann/json.hpp>
#include <ranges>

#include "engine/audio/Speaker.h"
#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Json.h"

namespace Engine {

using Json = nlohmann::json;

// One line of notes with its tone and timing. A faulty description throws, and ReadBank then
// leaves out that one sound.
struct Audio::Layer {
    explicit Layer(const Json& from) {
        if (auto name = from.value("of", "Wood"); auto known = ParseEnum<Timbre>(name))
            tone.of = *known;
        else
            throw std::invalid_argument("unknown material \"" + name + "\"");
        // A plain number is a chord of one: [0, [4, 7]] plays one note, then two together.
        for (const Json& chord : from.at("notes"))
            notes.push_back(chord.is_number() ? std::vector{chord.get<int>()}
                                              : chord.get<std::vector<int>>());
        if (notes.empty()) throw std::invalid_argument("no notes");
        tone.note = from.value("shift", 0);
        tone.attack = from.value("attack", tone.attack);
        tone.release = from.value("release", tone.release);
        tone.slide = from.value("slide", tone.slide);
        // Continue advances by this step, and with zero its loop would never get past the present
        // moment.
        step = std::max(from.value("step", step), 0.02f);
        after = from.value("after", after);
        volume = from.value("volume", volume);
        vary = from.value("vary", vary);
        follows = from.value("follows", follows);
    }
    Tone tone;
    std::vector<std::vector<int>> notes;
    float step = 0.1f, after = 0, volume = 0.1f, vary = 0;
    std::string follows;
};

// What is described, with all that the recipe says which it is like.
static Json Whole(const Json& recipes, const Json& described) {
    if (!described.contains("like")) return described;
    Json whole = recipes.at(described["like"].get<std::string>());
    whole.merge_patch(described);
    // Goes one step only: a "like" within the recipe itself is not followed.
    whole.erase("like");
    return whole;
}

struct Audio::Recipe {
    Recipe() = default;
    Recipe(const Json& recipes, const Json& described) {
        const Json whole = Whole(recipes, described);
        loop = whole.value("loop", false);
        turns = whole.value("turns", false);
        Add(recipes, whole);
    }
    // Layers may hold layers. Each takes over all that surrounds it and changes what it names:
    // with volume 0.2 outside and 0.1 in the second of two parts, the parts play at 0.2 and 0.1.
    void Add(const Json& recipes, Json whole) {
        const Json parts = whole.value("layers", Json());
        if (parts.empty()) layers.emplace_back(whole);
        // Has to go before the parts are merged, or every part would inherit the whole list and
        // never come to an end.
        whole.erase("layers");
        for (const Json& part : parts) {
            Json layer = whole;
            layer.merge_patch(Whole(recipes, part));
            Add(recipes, std::move(layer));
        }
    }
    double Length() const {
        double length = 0;
        for (const Layer& layer : layers) {
            // Taking turns, a start plays only one entry, so the steps between entries don't
            // count. Otherwise four entries at a step of 0.1 add 0.3.
            const double steps = turns ? 0 : static_cast<double>(layer.notes.size() - 1) * layer.step;
            length = std::max(length, layer.after + steps + layer.tone.attack + layer.tone.release);
        }
        return length;
    }
    std::vector<Layer> layers;
    bool loop = false, turns = false;
    size_t turn = 0;
    // So far back that the first start counts neither as a repetition nor as the next turn.
    double began = -1;
};

// A star in the pattern stands for any text.
static bool Fits(std::string_view pattern, std::string_view name) {
    size_t star = pattern.find('*');
    if (star == pattern.npos) return pattern == name;
    if (!name.starts_with(pattern.substr(0, star))) return false;
    // Runs up to and including the end of the name, so the star can also stand for nothing.
    // "step_*" fits "step_" as well as "step_left".
    for (size_t rest = star; rest <= name.size(); ++rest)
        if (Fits(pattern.substr(star + 1), name.substr(rest))) return true;
    return false;
}

struct Audio::Sound {
    Sound(const Json& recipes, Json from)
        : names(from.at("names")),
          bus(from.value("bus", "Sfx") == "Music" ? AudioBus::Music : AudioBus::Sfx),
          by(from.value("by", "")) {
        const Json changes = from.value("variants", Json::object());
        // Without this each variant would inherit the variants and build them again without end. A
        // change can still bring a "by" and variants of its own, which Choose then follows. The
        // names stay, because the constructor demands them.
        from.erase("by");
        from.erase("variants");
        plain = Recipe(recipes, from);
        for (auto& [value, change] : changes.items()) {
            Json changed = from;
            changed.merge_patch(change);
            variants.emplace(value, Sound(recipes, changed));
        }
    }
    bool IsCalled(std::string_view name) const {
        return std::any_of(names.begin(), names.end(), [name](auto& known) { return Fits(known, name); });
    }
    std::vector<std::string> names;
    AudioBus bus;
    std::string by;
    Recipe plain;
    std::map<std::string, Sound, std::less<>> variants;
};

Audio::Audio() = default;
Audio::~Audio() = default;

bool Audio::OpenSpeaker() {
    if (_speaker) return true;
    _speaker = std::make_unique<Speaker>();
    // Dropped on failure, so that a later call tries again.
    if (!_speaker->Open()) _speaker.reset();
    // Volumes set earlier reach the new speaker here. SetParameter writes only to keys that exist
    // already, so the map can be walked meanwhile.
    for (auto& [name, value] : _parameters) SetParameter(name, value);
    return _speaker != nullptr;
}

void Audio::Listen(std::span<float> samples) {
    if (!_speaker) {
        _speaker = std::make_unique<Speaker>();
        for (auto& [name, value] : _parameters) SetParameter(name, value);
        // Sounds that were only timed until now get their notes.
        for (Playing& playing : _playing) Start(playing);
    }
    _speaker->Mix(samples);
}

// Apart from the numbers of the sounds.
static uint64_t RecordingOf(const Owner& owner) { return uint64_t(1) << 63 | owner.InstanceId(); }

void Audio::PlayRecording(const Owner& owner, std::vector<float> samples, double in) {
    if (_speaker)
        _speaker->Play(std::move(samples), AudioBus::Sfx, _speaker->Time() + in, RecordingOf(owner));
}

void Audio::StopRecording(const Owner& owner) {
    if (_speaker) _speaker->Stop(RecordingOf(owner));
}

Audio::Bank Audio::ReadBank(const std::filesystem::path& path) {
    Bank bank;
    Json content = LoadJson(path);
    if (!content.is_object()) throw std::runtime_error("no sound bank " + path.string());
    const Json recipes = content.value("recipes", Json::object());
    // Caught for each sound, so one mistake costs that sound and not the bank.
    for (const Json& described : content.value("sounds", Json::array())) try {
            bank.push_back(std::make_shared<Sound>(recipes, described));
        } catch (const std::exception& mistake) {
            Log::Error(path.string() + ": " + described.value("names", Json()).dump() + ": " +
                       mistake.what());
        }
    return bank;
}

Task<> Audio::LoadBank(std::string name) {
    auto path = _files->Shipped() / (name + ".json");
    auto read = [path] { return ReadBank(path); };
    Bank bank = co_await InBackground(Loop(), read);
    // Appended after the wait. Find takes the first match, so banks loaded earlier win over later
    // ones.
    _sounds.insert(_sounds.end(), bank.begin(), bank.end());
}

std::shared_ptr<Audio::Sound> Audio::Find(std::string_view name) const {
    for (auto& sound : _sounds)
        if (sound->IsCalled(name)) return sound;
    return nullptr;
}

// The node's own switch goes before the state. A variant is asked again for its own "by", until no
// variant fits and the plain recipe is taken. The result lies within the sound, which must outlive
// its use.
Audio::Recipe& Audio::Choose(Sound& sound, const Node* node) const {
    std::string_view value = Switch(sound.by, node);
    if (value.empty()) value = State(sound.by);
    auto variant = sound.variants.find(value);
    return variant == sound.variants.end() ? sound.plain : Choose(variant->second, node);
}

// Equal sounds that begin together would only add up, and overload the speaker.
static constexpr double kOneMoment = 0.05;

void Audio::Start(Playing& playing) {
    Recipe& recipe = *playing.recipe;
    const double now = Loop().clock.realTime;
    // Set before the early returns below, so that silent sounds too run out and are removed.
    playing.ends = recipe.loop ? std::numeric_limits<double>::infinity() : now + recipe.Length();
    playing.id = ++_started;
    playing.next.clear();
    if (!_speaker) return;
    if (!recipe.loop && now - recipe.began < kOneMoment) return;
    // A start within a second of the last takes the next turn, a later one begins again. Starts at
    // 5.0, 5.5, 6.2 and 8.0 get turns 0, 1, 2 and 0.
    recipe.turn = now - std::exchange(recipe.began, now) < 1 ? recipe.turn + 1 : 0;
    // A loop that SetState had put aside goes on where it stopped.
    if (auto left = playing.left.extract(&recipe)) {
        playing.next = std::move(left.mapped());
        return Continue(playing);
    }
    for (const Layer& layer : recipe.layers) {
        const size_t from = recipe.turns ? recipe.turn % layer.notes.size() : 0;
        // Loops have no end here; Continue wraps the count round the notes.
        const size_t end = recipe.loop ? SIZE_MAX : recipe.turns ? from + 1 : layer.notes.size();
        playing.next.push_back({from, end, _speaker->Time() + layer.after});
    }
    Continue(playing);
}

float Audio::Chance() {
    _chance = _chance * 1664525u + 1013904223u;
    return static_cast<float>(_chance >> 8) / float(1 << 24);
}

// Hands the speaker what begins soon.
void Audio::Continue(Playing& playing) {
    const double now = _speaker->Time();
    // Whoever had to wait goes on with all layers together.
    double first = std::numeric_limits<double>::infinity();
    for (const Next& next : playing.next)
        if (next.note < next.end) first = std::min(first, next.at);
    // Layers due at 4.0 and 4.3 but reached only at 6.0 are moved to 6.0 and 6.3, so they stay in
    // step.
    const double late = std::max(now - first, 0.0);
    for (size_t i = 0; i < playing.next.size(); ++i) {
        const Layer& layer = playing.recipe->layers[i];
        auto& [count, end, at] = playing.next[i];
        // What follows a parameter is handed over only just ahead, so that a change is soon heard.
        // The rest gets half a second, which bridges slow frames.
        const double soon = now + (layer.follows.empty() ? 0.5 : 0.05);
        for (at += late; count < end && at < soon; ++count, at += layer.step) {
            size_t which = count % layer.notes.size();
            if (!layer.follows.empty()) {
                const float value = std::clamp(Parameter(layer.follows).value_or(0), 0.0f, 1.0f);
                // Maps 0 to 1 onto the entries: of five, 0.5 takes the third, and only a full 1
                // the last.
                which = static_cast<size_t>(value * static_cast<float>(layer.notes.size() - 1));
            }
            for (int note : layer.notes[which]) {
                // With vary at 0.2, one note in ten is dropped, one in twenty goes up by one and
                // one in twenty down.
                if (Chance() < layer.vary) {
                    if (Chance() < 0.5f) continue;
                    note += Chance() < 0.5f ? 1 : -1;
                }
                Tone tone = layer.tone;
                tone.note += note;
                const float level = layer.volume * (0.85f + 0.15f * Chance());  // no hand strikes twice alike
                _speaker->Play(tone, playing.sound->bus, level, at, playing.id);
            }
        }
    }
}

// Only marks the sound as over. Callers are walking _playing, so removing it is left to OnUpdate.
void Audio::End(Playing& playing) {
    if (_speaker) _speaker->Stop(playing.id);
    playing.ends = 0;
}

void Audio::Post(std::string_view event, Node* node) {
    static constexpr size_t kRemembered = 100;
    if (_posted.size() == kRemembered) _posted.pop_front();
    _posted.push_back({std::string(event), node});

    struct Verb {
        std::string_view text;
        bool starts;
    };
    for (auto [verb, starts] :
         {Verb{"play_", true}, Verb{"stop_", false}, Verb{"Play", true}, Verb{"Stop", false}}) {
        if (!event.starts_with(verb)) continue;
        std::string_view name = event.substr(verb.size());
        if (!starts) {
            for (Playing& playing : _playing)
                if (playing.name == name && playing.node.Get() == node) End(playing);
        } else if (auto sound = Find(name)) {
            Recipe* recipe = &Choose(*sound, node);
            Start(_playing.emplace_back(
                Playing{std::string(name), sound, recipe, node, node != nullptr, 0, 0}));
        }
        return;
    }
}

void Audio::SetSwitch(std::string_view group, std::string_view value, Node* node) {
    // Also clears out switches whose node is gone.
    std::erase_if(_switches, [&](const ObjectSwitch& set) {
        return !set.node || (set.node.Get() == node && set.group == group);
    });
    if (node) _switches.push_back({node, std::string(group), std::string(value)});
}

// The text returned belongs to the list and lasts only until the next SetSwitch.
std::string_view Audio::Switch(std::string_view group, const Node* node) const {
    for (const ObjectSwitch& set : _switches)
        if (node && set.node.Get() == node && set.group == group) return set.value;
    return {};
}

void Audio::SetState(std::string_view group, std::string_view value) {
    _states[std::string(group)] = value;
    for (Playing& playing : _playing) {
        Recipe* recipe = &Choose(*playing.sound, playing.node.Get());
        // Only loops change over; a sound that ends by itself plays out as it began.
        if (recipe == playing.recipe || !playing.recipe->loop || playing.ends == 0) continue;
        End(playing);
        // Has to happen before Start, which clears the list, and while the recipe is still the old
        // one, since that is the key to return by.
        if (!playing.next.empty()) playing.left[playing.recipe] = std::move(playing.next);
        playing.recipe = recipe;
        Start(playing);
    }
}

std::string_view Audio::State(std::string_view group) const {
    auto set = _states.find(group);
    return set == _states.end() ? std::string_view() : set->second;
}

void Audio::SetParameter(std::string_view name, float value) {
    _parameters[std::string(name)] = value;
    // The value is kept either way, for a speaker opened later and for layers that follow it.
    if (!_speaker) return;
    if (name == kSfxVolume) _speaker->SetVolume(AudioBus::Sfx, value);
    if (name == kMusicVolume) _speaker->SetVolume(AudioBus::Music, value);
}

std::optional<float> Audio::Parameter(std::string_view name) const {
    auto set = _parameters.find(name);
    return set == _parameters.end() ? std::nullopt : std::optional(set->second);
}

bool Audio::IsPlaying(std::string_view sound) const {
    return std::any_of(_playing.begin(), _playing.end(), [&](const Playing& playing) {
        return playing.name == sound && playing.ends > Loop().clock.realTime;
    });
}

void Audio::OnPause(bool paused) {
    if (_speaker) _speaker->Pause(paused);
}

void Audio::OnUpdate() {
    // The reference alone can't tell a node that is gone from one never given, hence hasNode.
    // Sounds that end by themselves may outlast their node.
    for (Playing& playing : _playing)
        if (playing.hasNode && !playing.node && playing.recipe->loop) End(playing);
    std::erase_if(_playing,
                  [now = Loop().clock.realTime](const Playing& playing) { return playing.ends <= now; });
    if (!_speaker) return;
    // Of several pieces of music the newest is heard; the others wait.
    bool music = false;
    for (Playing& playing : std::views::reverse(_playing))
        if (playing.sound->bus != AudioBus::Music || !std::exchange(music, true)) Continue(playing);
}

}  // namespace Engine
