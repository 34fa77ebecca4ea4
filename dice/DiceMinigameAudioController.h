#pragma once

#include <map>
#include <set>

#include "engine/core/Component.h"

namespace Orvex {

class SoundManager;

// What a tile of a dice game pays with.
enum class DiceMinigameResourceType { None, Brick, Lumber, Wool, Grain, Ore, Gold, Desert, RP };

// What is to be heard of a game with dice. Velocity is the speed of the die, or of the robber.
namespace DiceSounds {
template <int>
struct Impact {
    float Velocity = 0;
};
using DiceTossSignal = Impact<0>;
using DiceSettleSignal = Impact<1>;
using DiceImpactBoardSignal = Impact<2>;
using DiceImpactWaterSignal = Impact<3>;
using DiceImpactDiceSignal = Impact<4>;
using DiceImpactRoadSignal = Impact<5>;
using DiceImpactHouseSignal = Impact<6>;
using DiceImpactRobberSignal = Impact<7>;
using RobberFallSignal = Impact<8>;
using RobberImpactWaterSignal = Impact<9>;
struct BoardBumpSignal {};
struct TileAwardHexSignal {};
struct DiceShakeSignal {
    bool state;
};
// A tile pays, and has paid. HashId tells the tiles apart.
struct CoinAwardSignal {
    int HashId;
    DiceMinigameResourceType ResourceType;
};
struct CoinAwardLastCoinsSignal {
    int HashId;
    DiceMinigameResourceType ResourceType;
};
}  // namespace DiceSounds

// One sound for each kind of reward, as long as the tile pays that began it.
class DiceMiniGameRewardsAudioController : public Component {
public:
    void Play(DiceMinigameResourceType type, int id);
    void Stop(DiceMinigameResourceType type, int id);
    void StopAll();
    // Empty for what makes none.
    static std::string_view GetResourceEventType(DiceMinigameResourceType type);

private:
    Inject<SoundManager> _sound;
    std::map<std::string_view, std::set<int>> _playingSfxsCount;
};

// Makes the sounds of the dice game that it stands in.
class DiceMinigameAudioController : public Component {
public:
    void ForceStopAllSfxs();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { ForceStopAllSfxs(); }

private:
    template <class Signal>
    void Sound(const char* sfx, const char* kind = nullptr);
    void Shake(bool state);

    Inject<SoundManager> _sound;
    Ref<DiceMiniGameRewardsAudioController> _rewards;
    bool _diceLoopPlaying = false;
};

}  // namespace Orvex
