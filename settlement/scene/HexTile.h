#pragma once

#include "protocol/Forward.h"
#include "settlement/scene/BoardPiece.h"

namespace Orvex {

// A bought tile with its land and its chit.
class HexTile : public PlacedPiece<HexFaceIndex> {
public:
    static constexpr float RADIUS = HexGrid::kRadius;
    // What one contribution to a tile costs: a card of each resource.
    static const Resource::CurrencyProto& ContributionRecipe();

    void Show(const Rpc::HexTileProto& tile);
    void ShowFocus() override;
    void OnTapped() override;

    // The number that stands on it; `onto` gets one that looks the same.
    Node& Chit() const { return *_chit->Host().Parent(); }
    void CopyChit(Node& onto) const;

private:
    Ref<MeshRenderer> AddChit(Node& onto) const;

    FactionColor _faction{};
    Ref<MeshRenderer> _land, _chit;  // the chit's face
};

}  // namespace Orvex
