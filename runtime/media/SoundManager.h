#pragma once

#include "engine/audio/Audio.h"
#include "protocol/Forward.h"
#include "runtime/media/AudioEvents.h"
#include "runtime/media/MusicStates.h"

namespace Orvex {

// All sound of the game, by the names in AudioEvents. Lives as long as the program.
class SoundManager : public Service {
public:
    static constexpr const char* SETTING_MUSIC = "MXVolume";
    static constexpr const char* SETTING_SFXS = "SFXVolume";

    // On an object, so that switches set on it count, or for all.
    void PlaySfx(std::string_view sfx, Node* target = nullptr) { PlayEvent("play_", sfx, target); }
    void StopSfx(std::string_view sfx, Node* target = nullptr) { _audio->Post(Joined("stop_", sfx), target); }
    // A sound of several kinds: "dm_dice_hit" of the kind "water".
    void PlaySfx(std::string_view sfx, std::string_view kind, std::string_view switchType = "");
    Task<> PlaySfxDelayed(std::string sfx, float seconds);

    void PlayDialogueSfx(std::string_view group, std::string_view step);
    void StopDialogueSfx(std::string_view group);

    // What the rewards sound like: a card, scrolls, coins, or goods.
    void PlayRewardSfx(const Inventory::RewardsProto& rewards);
    void StopRewardSfx(const Inventory::RewardsProto& rewards);

    // Until the sounds are there, what is to be played is kept; a stop is not.
    void PlayMusic();
    void StopMusic();
    void SetMusicState(MusicStates state);
    bool IsMusicPlaying() const { return _isMusicPlaying; }
    bool IsReady() const { return _isReady; }
    // All sounds are shipped so far, so there is nothing to wait for.
    Task<bool> LoadRemoteContent();
    bool IsRemoteContentReady() const { return _isRemoteContentReady; }

    void SetStateValue(std::string_view group, std::string_view value) { _audio->SetState(group, value); }
    void SetRTPC(std::string_view parameter, float value) { _audio->SetParameter(parameter, value); }
    // From 0 to 1; the settings screens store what they set. What was never set is 1.
    void ApplyStoredVolumes();
    void SetSfxVolume(float volume) { _audio->SetParameter(Audio::kSfxVolume, volume); }
    void SetMusicVolume(float volume) { _audio->SetParameter(Audio::kMusicVolume, volume); }

    void OnCreate() override;

private:
    static std::string Joined(std::string_view a, std::string_view b) { return std::string(a).append(b); }
    void PlayEvent(std::string_view prefix, std::string_view name, Node* target);
    Task<> Initialize();
    bool CheckReady() const;

    Inject<Audio> _audio;
    bool _isReady = false, _isMusicPlaying = false, _wasPlayMusicRequested = false;
    bool _isPlayingSettlementAmbience = false, _isRemoteContentReady = false;
    MusicStates _lastRequestedMusicState = MusicStates::None;
};

}  // namespace Orvex
