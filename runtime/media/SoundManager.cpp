/*
 * Turns requests for sound into events, states and parameters of the audio engine, whose names are
 * often joined from a prefix and a name. Creation starts the loading of the bank; until that is
 * done, requests for music are only remembered, and Initialize replays them afterwards. Sound
 * effects don't check whether the bank is there. Music and the settlement's ambience each have a
 * flag, so that asking twice doesn't start them twice.
 */
#include "runtime/media/SoundManager.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

namespace {

// The sounds of a reward's currencies.
std::vector<std::string_view> CurrencySounds(const Inventory::RewardsProto& rewards) {
    if (!rewards.has_currencies()) return {};
    const auto& has = rewards.currencies();
    std::vector<std::string_view> sounds;
    if (has.research() > 0) sounds.push_back(AudioEvents::RewardsGather::gn_reward_scroll);
    if (has.gold() > 0) sounds.push_back(AudioEvents::RewardsGather::gn_reward_coin);
    // The first count is widened so that the rest are added in 64 bits. All these goods share one
    // sound: 3 grain and 2 ore give gn_reward_tile once.
    const int64_t others = int64_t(has.grain()) + has.lumber() + has.wool() + has.brick() + has.ore() +
                           has.road() + has.pvp() + has.totem() + has.explorer() + has.fabled() +
                           has.fabled_timed();
    if (others > 0) sounds.push_back(AudioEvents::RewardsGather::gn_reward_tile);
    return sounds;
}

constexpr const char* kMusicGroup = "Music";

}  // namespace

// The task isn't awaited, so whoever needs the bank has to ask IsReady.
void SoundManager::OnCreate() { Initialize(); }

Task<> SoundManager::Initialize() {
    co_await _audio->LoadBank("audio");
    // Has to come before the replay, or CheckReady would turn both requests away and they would be
    // remembered again.
    _isReady = true;
    if (std::exchange(_wasPlayMusicRequested, false)) PlayMusic();
    if (const auto state = std::exchange(_lastRequestedMusicState, MusicStates::None);
        state != MusicStates::None)
        SetMusicState(state);
}

void SoundManager::ApplyStoredVolumes() {
    const auto& settings = Scope().Get<StoredSettings>();
    SetSfxVolume(settings.GetFloat(SETTING_SFXS, 1));
    SetMusicVolume(settings.GetFloat(SETTING_MUSIC, 1));
}

void SoundManager::PlayEvent(std::string_view prefix, std::string_view name, Node* target) {
    if (Trimmed(name).empty()) return Log::Warning("Unable to play sfx. sfxName must be non empty");
    _audio->Post(Joined(prefix, name), target);
}

void SoundManager::PlaySfx(std::string_view sfx, std::string_view kind, std::string_view switchType) {
    if (Trimmed(sfx).empty()) return Log::Warning("Unable to play sfx from an empty group");
    if (Trimmed(kind).empty()) return Log::Warning("Unable to play sfx for an empty state");
    // The state goes first, so that the event finds the kind already chosen. "dm_dice_hit" of the
    // kind "water" sets "dm_dice_hit_type" to "water" and then posts "play_dm_dice_hit"; a
    // switchType replaces only the name before "_type".
    _audio->SetState(Joined(switchType.empty() ? sfx : switchType, "_type"), kind);
    PlaySfx(sfx);
}

// Takes a string and not a view, since the caller's text may be gone when the wait is over.
Task<> SoundManager::PlaySfxDelayed(std::string sfx, float seconds) {
    Log::Info(Format("Waiting {0} seconds to play event: {1}", seconds, sfx));
    co_await Seconds(seconds);
    PlaySfx(sfx);
}

// For a group "Intro" the state group is "IntroSteps" and the event "PlayIntroVO".
void SoundManager::PlayDialogueSfx(std::string_view group, std::string_view step) {
    _audio->SetState(Joined(group, "Steps"), step);
    _audio->Post(Joined("Play", group).append("VO"));
}
void SoundManager::StopDialogueSfx(std::string_view group) {
    _audio->Post(Joined("Stop", group).append("VO"));
}

void SoundManager::PlayRewardSfx(const Inventory::RewardsProto& rewards) {
    // One sound, however many cards there are.
    if (rewards.dev_cards_size() > 0) PlaySfx(AudioEvents::RewardsGather::gn_reward_card);
    for (std::string_view sound : CurrencySounds(rewards)) PlaySfx(sound);
}
void SoundManager::StopRewardSfx(const Inventory::RewardsProto& rewards) {
    for (std::string_view sound : CurrencySounds(rewards)) StopSfx(sound);
}

bool SoundManager::CheckReady() const {
    if (!_isReady) Log::Warning("The sound manager is not ready");
    return _isReady;
}

void SoundManager::PlayMusic() {
    if (!CheckReady()) {
        _wasPlayMusicRequested = true;
        return;
    }
    if (std::exchange(_isMusicPlaying, true)) return Log::Info("Music already playing");
    _audio->Post("play_music");
}

Task<bool> SoundManager::LoadRemoteContent() {
    _isRemoteContentReady = true;
    co_return true;
}

void SoundManager::StopMusic() {
    if (!CheckReady()) return;
    _audio->Post("stop_music");
    _isMusicPlaying = false;
}

void SoundManager::SetMusicState(MusicStates state) {
    if (!CheckReady()) {
        // A later request replaces an earlier one. None means that nothing was asked for, so it
        // isn't replayed.
        _lastRequestedMusicState = state;
        return;
    }
    // Acts only on entering or leaving the settlement; a second Settlement in a row leaves the
    // ambience running without posting it again.
    if (const bool inSettlement = state == MusicStates::Settlement;
        inSettlement != _isPlayingSettlementAmbience) {
        _isPlayingSettlementAmbience = inSettlement;
        inSettlement ? PlaySfx(AudioEvents::Settlement::st_ambience)
                     : StopSfx(AudioEvents::Settlement::st_ambience);
    }
    _audio->SetState(kMusicGroup, EnumName(state));
}

}  // namespace Orvex
