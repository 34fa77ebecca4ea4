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
//   { "sounds": [
//       {"names": ["gn_menu_*", "hd_menu_select"], "wave": "Triangle", "notes": [76, 83], "step": 0.05},
//       {"names": ["music"], "bus": "Music", "loop": true, "by": "Music",
//        "variants": {"Dice": {"notes": [60, [64, 67]]}}}]}
//
// The first fitting name counts. `by` names a switch of the object or else a global state that picks the
// variant; a running loop follows the state.
class Audio : public Service {
public:
    Audio();
    ~Audio() override;

    bool OpenSpeaker();
    // Reads `<name>.json` in the background; fails when there is no such file.
    Task<> LoadBank(std::string name);

    void Post(std::string_view event, Node* node = nullptr);
    void SetSwitch(std::string_view group, std::string_view value, Node* node);
    void SetState(std::string_view group, std::string_view value);
    // `kSfxVolume` and `kMusicVolume` go from 0 to 1.
    void SetParameter(std::string_view name, float value);
    static constexpr std::string_view kSfxVolume = "sfx_volume", kMusicVolume = "music_volume";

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
    struct Recipe;
    struct Sound;
    using Bank = std::vector<std::shared_ptr<Sound>>;
    struct Playing {
        std::string name;
        std::shared_ptr<Sound> sound;
        Recipe* recipe;
        Ref<Node> node;
        bool hasNode;
        double ends;
        uint64_t voice;
    };
    struct ObjectSwitch {
        Ref<Node> node;
        std::string group, value;
    };

    static Bank ReadBank(const std::filesystem::path& path, bool render);
    std::shared_ptr<Sound> Find(std::string_view name) const;
    Recipe& Choose(Sound& sound, const Node* node) const;
    void Start(Playing& playing);
    void End(Playing& playing);

    Inject<Files> _files;
    std::unique_ptr<Speaker> _speaker;
    Bank _sounds;
    std::vector<Playing> _playing;
    std::deque<Posted> _posted;
    std::vector<ObjectSwitch> _switches;
    std::map<std::string, std::string, std::less<>> _states;
    std::map<std::string, float, std::less<>> _parameters;
};

}  // namespace Engine
