#pragma once

#include "settlement/scene/BoardPiece.h"

namespace Orvex {

// In the middle of every settlement.
class TownHall : public BoardPiece {
public:
    void Show(int level, FactionColor faction);
    void OnTapped() override;

private:
    Ref<MeshRenderer> _model;
};

}  // namespace Orvex
