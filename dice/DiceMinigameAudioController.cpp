/*
 * Plays sounds in answer to the signals of a dice game. OnEnable ties one-shot sounds directly to
 * their signals, while the shaking loop and the reward sounds have a beginning and an end and so
 * need state. Rewards go to a second component on the same node, which OnCreate must have fetched
 * before a coin signal or ForceStopAllSfxs uses it. Disabling the controller silences both the
 * loop and the rewards.
 */
#include "dice/DiceMinigameAudioController.h"

#include "engine/core/Node.h"
#include "runtime/media/SoundManager.h"

namespace Orvex {

using namespace DiceSounds;

static constexpr const char *kShake = "hd_dice_shake_loop", *kHit = "dm_dice_hit";

template <class Signal>
void DiceMinigameAudioController::Sound(const char* sfx, const char* kind) {
    On<Signal>([this, sfx, kind] { kind ? _sound->PlaySfx(sfx, kind) : _sound->PlaySfx(sfx); });
}

void DiceMinigameAudioController::OnCreate() {
    _rewards = Host().GetOrAdd<DiceMiniGameRewardsAudioController>();
}

void DiceMinigameAudioController::OnEnable() {
    Sound<DiceTossSignal>("dm_dice_throw");
    Sound<DiceSettleSignal>("gn_dice_settle_board");
    Sound<DiceImpactBoardSignal>(kHit, "board");
    Sound<DiceImpactWaterSignal>(kHit, "water");
    Sound<DiceImpactDiceSignal>(kHit, "dice");
    Sound<DiceImpactRoadSignal>(kHit, "road");
    Sound<DiceImpactHouseSignal>(kHit, "house");
    Sound<DiceImpactRobberSignal>("dm_robber_giggle");
    Sound<RobberFallSignal>("dm_robber_fall");
    Sound<RobberImpactWaterSignal>("dm_robber_hit_water");
    Sound<BoardBumpSignal>("dm_board_bump");
    Sound<TileAwardHexSignal>("dm_hex_tile_award");
    On<CoinAwardSignal>([this](const auto& paid) { _rewards->Play(paid.ResourceType, paid.HashId); });
    On<CoinAwardLastCoinsSignal>(
        [this](const auto& paid) { _rewards->Stop(paid.ResourceType, paid.HashId); });
    On<DiceShakeSignal>([this](const auto& shake) { Shake(shake.state); });
}

void DiceMinigameAudioController::Shake(bool state) {
    // The flag makes a repeated true act as a switch: true, true, true starts, stops and starts
    // the loop. A false stops it in either state.
    if (state && !_diceLoopPlaying)
        _sound->PlaySfx(kShake);
    else
        _sound->StopSfx(kShake);
    _diceLoopPlaying = state && !_diceLoopPlaying;
}

void DiceMinigameAudioController::ForceStopAllSfxs() {
    _rewards->StopAll();
    Shake(false);
}

std::string_view DiceMiniGameRewardsAudioController::GetResourceEventType(DiceMinigameResourceType type) {
    using enum DiceMinigameResourceType;
    // Rejects None and values outside the enumeration. What is neither Gold nor RP, Desert
    // included, shares the tile sound. The views point at string literals, so they stay valid as
    // keys of the map.
    if (type <= None || type > RP) return {};
    return type == Gold ? "gn_reward_coin" : type == RP ? "gn_reward_scroll" : "gn_reward_tile";
}

void DiceMiniGameRewardsAudioController::Play(DiceMinigameResourceType type, int id) {
    const std::string_view sfx = GetResourceEventType(type);
    // Only the tile that starts a sound is remembered, so a set holds at most one id. If Brick 7
    // starts the tile sound and Wool 9 follows, 9 is not entered.
    if (sfx.empty() || !_playingSfxsCount[sfx].empty()) return;
    _playingSfxsCount[sfx].insert(id);
    _sound->PlaySfx(sfx);
}

void DiceMiniGameRewardsAudioController::Stop(DiceMinigameResourceType type, int id) {
    const std::string_view sfx = GetResourceEventType(type);
    // An id that did not start the sound ends here. With Brick 7 playing, a stop for Wool 9 erases
    // nothing and the sound goes on until 7 stops.
    if (sfx.empty() || !_playingSfxsCount[sfx].erase(id)) return;
    if (_playingSfxsCount[sfx].empty()) _sound->StopSfx(sfx);
}

void DiceMiniGameRewardsAudioController::StopAll() {
    // Forgetting the ids makes a late Stop do nothing, and lets the next Play start afresh.
    _playingSfxsCount.clear();
    for (const char* sfx : {"gn_reward_tile", "gn_reward_coin", "gn_reward_scroll"}) _sound->StopSfx(sfx);
}

}  // namespace Orvex
