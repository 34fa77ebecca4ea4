/*
 * Draws a small turning model of a settlement into a texture and shows that as the picture. OnJoin
 * builds the lasting part, a stage with camera and table, and ShowSettlement replaces the board on
 * it with each call. Town hall, tiles, buildings and dice hang under the board, so its scale, sway
 * and drop move them together while the table stays still. ShowSettlement needs the stage from
 * OnJoin.
 */
#include "settlement/workshop/SoloSettlementPicture.h"

#include <glm/gtc/matrix_transform.hpp>

#include "dice/DiceModels.h"
#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/Camera.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/board/Hex.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

// A round table, with its top at the ground.
static Mesh Table() {
    constexpr float kRadius = 33, kThick = 3, kRim = 1.6f;
    Mesh table;
    const auto put = [&table](Mesh part, uint32_t color, float height) {
        table.Add(part.Paint(Rgb(color)), glm::translate(glm::mat4(1), {0, height, 0}));
    };
    // The wider disc sits 0.1 lower, so its top does not coincide with the inner one and shows as
    // a rim 1.6 wide.
    put(Shapes::Cylinder(kRadius, kThick, 48), 0xA87448, -kThick - 0.1f);
    put(Shapes::Cylinder(kRadius - kRim, kThick, 48), 0xD6AC7A, -kThick);
    return table;
}

void SoloSettlementPicture::OnJoin() {
    Picture::OnJoin();
    _stage = _studio->AddStage("SoloSettlement");
    _stage->SetActive(false);
    auto& camera = _stage->Create<Camera>();
    camera.fieldOfView = 30;
    camera.clear = Camera::Clear::Color;
    camera.background = kClear;
    camera.Host().SetLocalPosition({0, 84, -104});
    // The pitch aims at the middle of the table: 84 up and 104 back gives atan(84 / 104), about 39
    // degrees. Change position and pitch together.
    camera.Host().SetLocalRotation(FromEuler({39, 0, 0}));
    _kit->Show(*_stage, _kit->Model("table", Table));
    _renderTexture = camera.target = Texture::CreateTarget({1024, 1024}, 4);
}

void SoloSettlementPicture::OnEnable() {
    _stage->SetActive(true);
    SetTexture(_renderTexture);
}

void SoloSettlementPicture::OnDestroy() {
    // The stage was added to the studio, so it is destroyed explicitly here. It is null if OnJoin
    // never ran.
    if (_stage) _stage->Destroy();
}

void SoloSettlementPicture::ShowSettlement(const Rpc::SettlementProto& settlement,
                                           Faction::FactionColor faction) {
    using namespace BoardModels;
    if (_board) _board->DestroyNow();
    _board = _stage->AddChild("Board");
    // Buildings are turned by this yaw and OnUpdate turns the board back by it, so they swing
    // evenly around facing straight ahead.
    _yaw = SettlementScene::Yaw(faction);
    const auto put = [this](const glm::vec3& at, std::shared_ptr<Mesh> mesh, float yaw = 0,
                            Faction::FactionColor team = {}) {
        Node& piece = _kit->Show(*_board, std::move(mesh), team).Host();
        piece.SetLocalPosition(at);
        piece.SetLocalRotation(FromEuler({0, yaw, 0}));
    };
    float reach = 0;
    // Keeps the level within 1 to 5: a level of 0 shows the first hall, 7 the fifth.
    const int level = std::clamp(settlement.town_hall().level(), 1, 5);
    put({}, _kit->TownHall(level), SettlementScene::HallYaw(faction), faction);
    for (const auto& entry : settlement.tiles()) {
        const Rpc::HexTileProto& tile = entry.value();
        const HexFaceIndex face = tile.index();
        if (!tile.purchased() || face == HexFaceIndex()) continue;
        // Only tiles that are drawn count, so unpurchased land does not shrink the board.
        reach = std::max(reach, glm::length(ToWorldPosition(face)));
        put(ToWorldPosition(face), _kit->Model("tile" + std::to_string(tile.resource()) + "/0",
                                               [&tile] { return BoardModels::Tile(tile.resource(), 0); }));
    }
    for (const auto& entry : settlement.plots()) {
        const Rpc::BuildPlotProto& plot = entry.value();
        if (plot.building_id().empty()) continue;
        const glm::vec3 place = ToWorldPosition(HexVertIndex(plot.index()));
        put(place, _kit->Platform(false));
        put(place + glm::vec3(0, kPlatformTop, 0),
            _kit->Building(plot.building_id(), std::max(plot.level(), 1)), _yaw, faction);
    }
    constexpr float kFits = 18;  // from the middle to that of the last tile
    // Larger settlements are scaled down to fit, smaller ones keep their size. A reach of 24 gives
    // 18 / 24 = 0.75. With no tiles, reach stays 0 and the division is not made.
    if (reach > kFits) _board->SetLocalScale(glm::vec3(kFits / reach));
    _dice = _board->AddChild("Dice");
    for (const float side : {-1.f, 1.f}) {
        Node& die = _dice->AddChild("Die");
        die.SetLocalPosition({3 * side, 0, side});
        die.SetLocalRotation(FromEuler({20 * side, 35 * side, 15}));
        die.SetLocalScale(glm::vec3(2));
        auto& renderer = _kit->Show(die, _kit->Model("die", DiceModels::Die));
        renderer.SetMaterial(_kit->Plain(side < 0 ? Rgb(0xC8453F) : Rgb(0xF7BE3A)));
        renderer.SetMaterial(_kit->Plain(kWhite), 1);
    }
    // Every new board starts with its dice hidden, so SetHarvestable has to be called after
    // ShowSettlement.
    _dice->SetActive(false);
}

void SoloSettlementPicture::SetHarvestable(bool isHarvestable) {
    if (_dice) _dice->SetActive(isHarvestable);
}

void SoloSettlementPicture::Drop() {
    if (!_board) return;
    _board->SetLocalPosition({0, 60, 0});
    // Ends a fall still under way, so that two moves do not pull at the same board.
    _move.Kill();
    _move = MoveLocal(*_board, {}, 0.75f).SetEase(Ease::OutBounce);
}

void SoloSettlementPicture::OnUpdate() {
    const float time = Loop().clock.GameTime();
    // Sets only the rotation, which leaves the position to the move started by Drop.
    if (_board) _board->SetLocalRotation(FromEuler({0, 25 * std::sin(0.4f * time) - _yaw, 0}));
    // The dice hover between 20.5 and 23.5 in the board's own units, so a scaled board lowers them
    // too.
    if (_dice) _dice->SetLocalPosition({0, 22 + 1.5f * std::sin(3 * time), 0});
}

}  // namespace Orvex
