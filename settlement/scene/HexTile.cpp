/*
 * Draws one tile as a land mesh with a number chit above it. The first Show creates both nodes,
 * and later calls only swap mesh and materials, so it can be called on every update.
 */
#include "settlement/scene/HexTile.h"

#include "engine/core/Euler.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/Currency.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

const Resource::CurrencyProto& HexTile::ContributionRecipe() {
    static const auto kRecipe = [] {
        Resource::CurrencyProto recipe;
        // Counts through the enum, so the types from GRAIN to ORE have to be consecutive.
        for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
            AddAmount(recipe, Resource::ResourceType(type), kPiecesPerCard);
        return recipe;
    }();
    return kRecipe;
}

void HexTile::Show(const Rpc::HexTileProto& tile) {
    const HexFaceIndex at = tile.index();
    // Variant and turn come from the place alone, so a tile looks the same each time. For X 1 and
    // Y 2 the variant is 13 % 3 = 1 and the turn 27 % 6 = 3 steps, or 180 degrees.
    const int variant = std::abs(at.X * 7 + at.Y * 3) % BoardModels::kTileVariants;
    const auto land = _kit->Model("tile" + std::to_string(tile.resource()) + "/" + std::to_string(variant),
                                  [&] { return BoardModels::Tile(tile.resource(), variant); });
    if (!_land) {
        _land = _kit->Show(Host(), land);
        _land->Host().SetLocalRotation(FromEuler({0, float(std::abs(at.X * 5 + at.Y * 11) % 6) * 60, 0}));
        Node& chit = Host().AddChild("Chit");
        chit.SetLocalPosition({0, 3.1f, 0});
        chit.SetLocalRotation(FromEuler({0, _settlement->Yaw(), 0}) * FromEuler({-22, 0, 0}));
        _chit = AddChit(chit);
        chit.SetLocalScale(glm::vec3(0));
        // The delay outlasts the half second in which a new tile falls.
        Scale(chit, glm::vec3(1), 0.2f).SetDelay(0.6f);
    }
    _land->mesh = land;
    _faction = tile.faction();
    // Reads _faction, which therefore has to be set before.
    ShowFocus();
    _chit->SetMaterial(_kit->Number(_settlement->ChitOf(tile)));
}

Ref<MeshRenderer> HexTile::AddChit(Node& onto) const {
    _kit->Show(onto, _kit->Model("chit", BoardModels::Chit));
    auto& face = _kit->Show(onto, _kit->Model("chitFace", BoardModels::ChitFace));
    face.Host().SetLocalPosition({0, 0.7f, 0});
    face.castsShadow = false;
    return face;
}
void HexTile::CopyChit(Node& onto) const { AddChit(onto)->SetMaterial(_chit->SharedMaterial()); }

void HexTile::ShowFocus() { _land->SetMaterial(_kit->Plain(_settlement->TintOf(_faction))); }
void HexTile::OnTapped() { _settlement->TapFace(index); }

}  // namespace Orvex
