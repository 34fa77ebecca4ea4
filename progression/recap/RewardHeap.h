#pragma once

#include "engine/ui/Graphic.h"
#include "protocol/Forward.h"

namespace Orvex {

// What a reward holds, as icons scattered over a field of 5 by 5.
class RewardHeap : public Graphic {
public:
    struct Piece {
        const char* icon;
        int cell;  // from 0, row by row
        float scale, angle;
        glm::vec2 shift;
    };
    // An icon stands for several of its kind. Victory points are large: each takes four cells.
    static std::vector<Piece> Deal(const Loot::LootPackageProto& loot, int victoryPoints, bool hasTickets);

    void SetPieces(std::vector<Piece> pieces) { _pieces = std::move(pieces); }
    void Draw(Painter& painter) override;

private:
    std::vector<Piece> _pieces;
};

}  // namespace Orvex
