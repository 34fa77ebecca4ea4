#pragma once

#include "settlement/scene/BoardPiece.h"

namespace Orvex {

// Frames a tile that the player's faction has yet to buy. Its pieces light up as contributions come in.
class PurchasableTileOutline : public PlacedPiece<HexFaceIndex> {
public:
    // Faint and flat, until the player can contribute to it.
    void Show(FactionColor faction);
    void Open();
    void UpdateProgress();
    // While the player chooses a tile its ground is light, and an arrow points down at it.
    void Offer(bool isOffered, bool hasArrow = true);
    // While it is selected.
    void Spin(bool isSpinning);

    // It rises as it goes: the tile is bought.
    Task<> Leave(float seconds);

    void OnTapped() override;

private:
    Task<> LightUp(int lit);
    void Light(int piece, bool on);

    std::array<Ref<MeshRenderer>, BoardModels::kOutlinePieces> _pieces;
    Ref<Node> _chevron, _ground;
    Color _lit = kWhite, _unlit = kWhite;
    Tween _spin;
    Task<> _lighting;
    int _shownPieces = -1;  // none yet
};

}  // namespace Orvex
