#pragma once

#include "settlement/scene/BoardPiece.h"

namespace Orvex {

class SettlementPoiParticleSystem;

// In the middle of every settlement, with the dice above it as long as they wait for the player.
class TownHall : public BoardPiece {
public:
    void Show(int level, FactionColor faction);
    // That of a faction's town also turns meanwhile.
    void Lift(bool isLifted) override;
    void OnTapped() override;

private:
    Ref<MeshRenderer> _hall;
    Ref<SettlementPoiParticleSystem> _dice;
    Tween _turn;
};

}  // namespace Orvex
