#include "engine/audio/Audio.h"

#include <future>
#include <nlohmann/json.hpp>

#include "engine/audio/Speaker.h"
#include "engine/audio/Synth.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Json.h"

namespace Engine {

using Json = nlohmann::json;

struct Audio::Recipe : SoundRecipe {
    explicit Recipe(const Json& from) {
        if (auto name = from.value("wave", "Sine"); auto known = ParseEnum<Waveform>(name))
            wave = *known;
        else
            throw std::invalid_argument("unknown wave \"" + name + "\"");
        if (from.contains("notes")) {
            notes.clear();
            for (const Json& chord : from["notes"])
                notes.push_back(chord.is_number() ? std::vector{chord.get<float>()}
                                                  : chord.get<std::vector<float>>());
        }
        step = from.value("step", step);
        attack = from.value("attack", attack);
        release = std::max(from.value("release", release), 0.001f);
        slide = from.value("slide", slide);
        noise = from.value("noise", noise);
        volume = from.value("volume", volume);
        loop = from.value("loop", loop);
    }
    const Speaker::Samples& Sound() {
        if (!samples) samples = std::make_shared<const std::vector<float>>(Synthesize(*this));
        return samples;
    }
    Speaker::Samples samples;
};

// A star in the pattern stands for any text.
static bool Fits(std::string_view pattern, std::string_view name) {
    size_t star = pattern.find('*');
    if (star == pattern.npos) return pattern == name;
    if (!name.starts_with(pattern.substr(0, star))) return false;
    for (size_t rest = star; rest <= name.size(); ++rest)
        if (Fits(pattern.substr(star + 1), name.substr(rest))) return true;
    return false;
}

struct Audio::Sound {
    explicit Sound(const Json& from)
        : names(from.at("names")),
          bus(from.value("bus", "Sfx") == "Music" ? AudioBus::Music : AudioBus::Sfx),
          by(from.value("by", "")),
          plain(from) {
        if (!from.contains("variants")) return;
        for (auto& [value, change] : from["variants"].items()) {
            Json changed = from;
            changed.merge_patch(change);
            variants.emplace(value, changed);
        }
    }
    bool IsCalled(std::string_view name) const {
        return std::any_of(names.begin(), names.end(), [name](auto& known) { return Fits(known, name); });
    }
    std::vector<std::string> names;
    AudioBus bus;
    std::string by;
    Recipe plain;
    std::map<std::string, Recipe, std::less<>> variants;
};

Audio::Audio() = default;
Audio::~Audio() = default;

bool Audio::OpenSpeaker() {
    if (_speaker) return true;
    _speaker = std::make_unique<Speaker>();
    if (!_speaker->Open()) _speaker.reset();
    for (auto& [name, value] : _parameters) SetParameter(name, value);
    return _speaker != nullptr;
}

Audio::Bank Audio::ReadBank(const std::filesystem::path& path, bool render) {
    Bank bank;
    Json content = LoadJson(path);
    if (!content.is_object()) throw std::runtime_error("no sound bank " + path.string());
    for (const Json& described : content.value("sounds", Json::array())) try {
            auto sound = std::make_shared<Sound>(described);
            if (render) {
                sound->plain.Sound();
                for (auto& [value, variant] : sound->variants) variant.Sound();
            }
            bank.push_back(std::move(sound));
        } catch (const std::exception& mistake) {
            Log::Error(path.string() + ": sound " + std::to_string(bank.size() + 1) + ": " + mistake.what());
        }
    return bank;
}

Task<> Audio::LoadBank(std::string name) {
    auto path = _files->Shipped() / (name + ".json");
    std::future<Bank> job = std::async(std::launch::async, &Audio::ReadBank, path, _speaker != nullptr);
    while (job.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_await NextFrame();
    Bank bank = job.get();
    _sounds.insert(_sounds.end(), bank.begin(), bank.end());
}

std::shared_ptr<Audio::Sound> Audio::Find(std::string_view name) const {
    for (auto& sound : _sounds)
        if (sound->IsCalled(name)) return sound;
    return nullptr;
}

Audio::Recipe& Audio::Choose(Sound& sound, const Node* node) const {
    std::string_view value = Switch(sound.by, node);
    if (value.empty()) value = State(sound.by);
    auto variant = sound.variants.find(value);
    return variant == sound.variants.end() ? sound.plain : variant->second;
}

void Audio::Start(Playing& playing) {
    Recipe& recipe = *playing.recipe;
    playing.ends =
        recipe.loop ? std::numeric_limits<double>::infinity() : Loop().clock.realTime + recipe.Length();
    if (_speaker) playing.voice = _speaker->Play(recipe.Sound(), playing.sound->bus, recipe.loop);
}

void Audio::End(Playing& playing) {
    if (_speaker) _speaker->Stop(playing.voice);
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
    std::erase_if(_switches, [&](const ObjectSwitch& set) {
        return !set.node || (set.node.Get() == node && set.group == group);
    });
    if (node) _switches.push_back({node, std::string(group), std::string(value)});
}

std::string_view Audio::Switch(std::string_view group, const Node* node) const {
    for (const ObjectSwitch& set : _switches)
        if (node && set.node.Get() == node && set.group == group) return set.value;
    return {};
}

void Audio::SetState(std::string_view group, std::string_view value) {
    _states[std::string(group)] = value;
    for (Playing& playing : _playing) {
        Recipe* recipe = &Choose(*playing.sound, playing.node.Get());
        if (playing.sound->by != group || recipe == playing.recipe || !playing.recipe->loop ||
            playing.ends == 0)
            continue;
        End(playing);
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
    for (Playing& playing : _playing)
        if (playing.hasNode && !playing.node && playing.recipe->loop) End(playing);
    std::erase_if(_playing,
                  [now = Loop().clock.realTime](const Playing& playing) { return playing.ends <= now; });
}

}  // namespace Engine
