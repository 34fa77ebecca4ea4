#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "engine/device/Files.h"

namespace Engine {

class Node;
class Speaker;

// Sounds by name. "play_X" starts the sound X, "stop_X" ends it; "PlayX" and "StopX" do the same. What no
// bank describes plays nothing. Silent until a speaker is opened.
//
// A bank is a file in the shipped folder:
//
//   { "recipes": {"tap": {"of": "Tile", "notes": [7], "release": 0.2}},
//     "sounds": [
//       {"names": ["gn_menu_*"], "like": "tap"},
//       {"names": ["coin"], "layers": [{"like": "tap"}, {"of": "Bell", "notes": [13, 15], "step": 0.06}]},
//       {"names": ["music"], "bus": "Music", "loop": true, "like": "calm", "by": "Music",
//        "variants": {"Dice": {"like": "lively"}}}]}
//
// The first fitting name counts. What a row says wins over the recipe that it is `like`, and a layer wins
// over its row. Notes are steps of the scale (see Pitch), lists are chords, [] is a rest.
//   shift            steps by which all notes are higher
//   step, after      seconds from note to note, and before the first
//   vary             how often a note is left out or takes its neighbour, from 0 to 1
//   follows          a parameter from 0 to 1 that picks the note of a loop
//   turns            each play is the next note; the first again after a second without
//   by, variants     a switch of the object or else a global state picks the variant, which may have its own;
//                    a running loop follows the state
class Audio : public Service {
public:
    Audio();
    ~Audio() override;

    bool OpenSpeaker();
    // Reads `<name>.json` in the background; fails when there is no such file.
    Task<> LoadBank(std::string name);

    // What the speaker would play next, in its place.
    void Listen(std::span<float> samples);

    void Post(std::string_view event, Node* node = nullptr);
    void SetSwitch(std::string_view group, std::string_view value, Node* node);
    void SetState(std::string_view group, std::string_view value);
    // `kSfxVolume` and `kMusicVolume` go from 0 to 1.
    void SetParameter(std::string_view name, float value);
    static constexpr std::string_view kSfxVolume = "sfx_volume", kMusicVolume = "music_volume";

    // Sound that comes in pieces, such as a film's: one channel with kSampleRate values a second, to be heard
    // in so many seconds. Only for the speaker.
    void PlayRecording(const Owner& owner, std::vector<float> samples, double in);
    void StopRecording(const Owner& owner);

    struct Posted {
        std::string event;
        Ref<Node> node;
    };
    const std::deque<Posted>& LastPosted() const { return _posted; }          // the newest at the end
    std::string_view Switch(std::string_view group, const Node* node) const;  // empty when never set
    std::string_view State(std::string_view group) const;
    std::optional<float> Parameter(std::string_view name) const;
    bool IsPlaying(std::string_view sound) const;

    void OnUpdate() override;
    void OnPause(bool paused) override;

private:
    struct Layer;
    struct Recipe;
    struct Sound;
    using Bank = std::vector<std::shared_ptr<Sound>>;
    struct Next {  // of a layer
        size_t note, end;
        double at;  // by the speaker's time
    };
    struct Playing {
        std::string name;
        std::shared_ptr<Sound> sound;
        Recipe* recipe;
        Ref<Node> node;
        bool hasNode;
        double ends;
        uint64_t id;
        std::vector<Next> next = {};
        std::map<const Recipe*, std::vector<Next>> left = {};  // where other states will go on
    };
    struct ObjectSwitch {
        Ref<Node> node;
        std::string group, value;
    };

    static Bank ReadBank(const std::filesystem::path& path);
    std::shared_ptr<Sound> Find(std::string_view name) const;
    Recipe& Choose(Sound& sound, const Node* node) const;
    void Start(Playing& playing);
    void Continue(Playing& playing);
    void End(Playing& playing);
    float Chance();

    Inject<Files> _files;
    std::unique_ptr<Speaker> _speaker;
    Bank _sounds;
    std::vector<Playing> _playing;
    uint64_t _started = 0;
    uint32_t _chance = 1;
    std::deque<Posted> _posted;
    std::vector<ObjectSwitch> _switches;
    std::map<std::string, std::string, std::less<>> _states;
    std::map<std::string, float, std::less<>> _parameters;
};

}  // namespace Engine
