#pragma once

#include "engine/motion/Tween.h"
#include "engine/paint/TextRenderer.h"
#include "protocol/Forward.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BoardKit;
class ConstantScreenSize;
class JuiceVacuum;
class Map;
class SettlementActivityVisuals;

enum class BalloonMode : uint8_t { Inactive, Starting, Active, Completed };

// Hangs above a settlement that has a Fabled Harvest: a balloon with what can be won, how hard that is, and
// how long it goes on.
class HarvestBalloon : public Component {
public:
    // `building` may be null. The podium of the settlement, if there is one, opens when the event begins.
    void Show(std::shared_ptr<Mesh> building, int difficulty, Ref<SettlementActivityVisuals> podium);
    // On the board of the open settlement, which each faction sees from its own side.
    void StandInSettlement(Faction::FactionColor player);
    // Counts down to that second.
    void SetMode(BalloonMode mode, int64_t until);
    void SetHeight(float height);

    void OnCreate() override;
    void OnUpdate() override;

private:
    Task<> Change();
    Task<> Sparkle(float delay);
    void Apply(BalloonMode mode, float seconds);
    bool IsNear() const;
    void ShowCounter();
    void AddFlags();

    Inject<BoardKit> _kit;
    Inject<Map> _map{Need::Optional};  // not on a board
    Inject<PlatformAPI::LocalizationManager> _texts;
    Ref<Node> _root, _balloon, _reward;
    Ref<TextRenderer> _counter;
    Ref<ConstantScreenSize> _size;  // of it
    Ref<JuiceVacuum> _juice;  // at the reward
    std::vector<Ref<Node>> _flags;
    Ref<SettlementActivityVisuals> _podium;
    BalloonMode _mode = BalloonMode::Inactive, _wanted = BalloonMode::Inactive;
    Task<> _change, _sparkling;
    Tween _windTween;
    std::string _shown;
    int64_t _until = 0, _shownLeft = -1;
    int _difficulty = 0;
    float _wind = 0;
};

}  // namespace Orvex
