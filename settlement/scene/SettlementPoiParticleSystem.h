#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

namespace Orvex {

class BoardKit;
struct IPoiDepletedTimer;

// A pair of dice over a settlement, as long as they may be thrown there.
class SettlementPoiParticleSystem : public Component {
public:
    explicit SettlementPoiParticleSystem(float size = 1) : _size(size) {}

    void SetUid(std::string uid);
    // The larger the town, the higher: by the level of its town hall.
    void ChangeDiceHeight(int level);

    // Out of sight until they are replenished, whether they may be thrown or not.
    void Deplete();
    void Replenish();

    void OnCreate() override;
    void OnUpdate() override;

private:
    void RefreshState();

    Inject<BoardKit> _kit;
    Inject<IPoiDepletedTimer> _depletedTimer;
    const float _size;
    std::string _uid;
    Ref<Node> _dice;
    Tween _scale;
    double _nextCheck = 0;
    bool _isDepleted = false, _isShown = false;
};

}  // namespace Orvex
