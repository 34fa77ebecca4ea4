#pragma once

#include "settlement/scene/BoardPiece.h"

namespace Orvex {

// Frames a tile that the player may buy. Its pieces light up as contributions come in.
class PurchasableTileOutline : public PlacedPiece<HexFaceIndex> {
public:
    void Show(FactionColor faction);
    void UpdateProgress();
    // It shows only while the player chooses a tile, with an arrow that points down at it.
    void Offer(bool isOffered, bool hasArrow = true);
    // While it is selected.
    void Spin(bool isSpinning);

    void OnTapped() override;

private:
    Task<> LightUp(int lit);
    void Light(int piece, bool on);

    std::array<Ref<MeshRenderer>, BoardModels::kOutlinePieces> _pieces;
    Ref<Node> _chevron;
    Color _lit = kWhite;
    Tween _spin;
    Task<> _lighting;
    int _shownPieces = -1;  // none yet
    bool _isOffered = false;
};

}  // namespace Orvex
