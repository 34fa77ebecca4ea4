/*
 * Keeps a tappable chest on a free tile of the open settlement while a treasure map leads there,
 * and redeems the map on a tap. The factory runs Refresh after each settlement or inventory
 * update, which leaves the chest alone, moves it or takes it away. Chest and factory meet in
 * IsOpening: while a chest is being opened, Refresh holds back.
 */
#include "ar/hunt/TreasureHunterChest.h"

#include "app/widgets/ChestModel.h"
#include "economy/cards/TreasureMaps.h"
#include "engine/core/Euler.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventorySignals.h"
#include "settlement/SettlementSignals.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/BoardModels.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void TreasureHunterChest::OnCreate() {
    constexpr float kSize = 12;  // on the board, where a tile is 20 across
    Node& body = _kit->Show(Host(), _kit->Model("treasure chest", &ModelShapes::Chest)).Host();
    body.SetLocalScale(glm::vec3(kSize));
    // The lid is a child of the body, so it shares the body's scale and needs only its hinge
    // position.
    _lid = _kit->Show(body, _kit->Model("treasure lid", &ModelShapes::ChestLid)).Host();
    _lid->SetLocalPosition(ModelShapes::kChestHinge);
}

void TreasureHunterChest::OnTapped() {
    if (IsOpening()) return;
    Fire(HexFaceSelectedSignal{.Face = index});
    _opening = Open();
}

// The lid opens before the server has answered. If the answer is no, it closes again, and once
// this task ends the chest can be tapped anew.
Task<> TreasureHunterChest::Open() {
    _sound->PlaySfx("gn_success_confetti");
    co_await RotateLocal(*_lid, FromEuler({112, 0, 0}), 0.4f).SetEase(Ease::OutBack);
    const auto redeem = [this] { return _harvestApi->RedeemTreasureMap(_model->PoiId()); };
    const auto reply = co_await _deals->Make(redeem, {}, RewardsShown::Later);
    _deals->TellIfLost(reply);
    if (reply.Success())
        co_await PlayTokenHarvestSequence(reply->rewards());
    else
        co_await RotateLocal(*_lid, glm::quat(1, 0, 0, 0), 0.3f);
}

void TreasureHunterChest::Factory::OnCreate() {
    On<SettlementUpdated>([this] { Refresh(); });
    On<InventoryApiUpdatedSignal>([this] { Refresh(); });
}

Task<> TreasureHunterChest::Factory::Refresh() {
    // Keeps the chest from vanishing in the middle of its opening. The checks come after the wait
    // because a redeemed map changes their outcome.
    co_await Until([this] { return !_chest || !_chest->IsOpening(); });
    if (!_settlement->IsOpen()) co_return;
    const bool isThere = _maps->LeadTo(_model->PoiId());
    // If the chest's tile has been bought or built on meanwhile, the old chest leaves and a new
    // one is set on another tile.
    if (_chest && isThere && IsFree(_chest->index)) co_return;
    if (_chest) _chest->Leave(BoardPiece::kLeaveSeconds);
    _chest = nullptr;
    if (!isThere) co_return;
    _chest = _settlement->Board().AddChild("TreasureChest").Add<TreasureHunterChest>();
    _chest->index = FreeTile();
    _chest->Rest(ToWorldPosition(_chest->index), _settlement->Yaw());
    _chest->Grow(0.5f);
}

bool TreasureHunterChest::Factory::IsFree(const HexFaceIndex& face) const {
    const Rpc::HexTileProto* tile = _model->Tile(face);
    return face != HexFaceIndex() && !(tile && tile->purchased()) && !_settlement->GetOutline(face);
}

// Behind the town and aside, where no button covers it.
HexFaceIndex TreasureHunterChest::Factory::FreeTile() const {
    // The wished-for spot turns with the settlement's yaw. The search below takes the free tile
    // closest to it.
    const glm::vec3 clear = FromEuler({0, _settlement->Yaw(), 0}) * glm::vec3(24, 0, 18);
    const int reach = BoardRules::Radius(*_model) + 1;
    HexFaceIndex nearest;
    float least = std::numeric_limits<float>::max();
    // The bounds on z also keep x + z within reach, which makes the area a hexagon. With reach 2,
    // x = -2 gives z from 0 to 2 and x = 1 gives z from -2 to 1, 19 tiles in all.
    for (int x = -reach; x <= reach; ++x)
        for (int z = std::max(-reach, -reach - x); z <= std::min(reach, reach - x); ++z) {
            const float distance = glm::distance(ToWorldPosition(HexFaceIndex(x, z)), clear);
            if (distance < least && IsFree({x, z})) least = distance, nearest = {x, z};
        }
    return nearest;
}

}  // namespace Orvex
