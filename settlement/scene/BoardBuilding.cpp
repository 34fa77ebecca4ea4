#include "settlement/scene/BoardBuilding.h"

#include "engine/core/Euler.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void BoardBuilding::Show(const Rpc::BuildPlotProto& plot) {
    const auto mapping = _buildings->find(plot.building_id());
    const auto& look = mapping == _buildings->end() ? _buildings->at("house") : mapping->second;
    const int level = std::max(plot.level(), 1);
    const bool isNew = !_house;
    if (isNew) {
        _kit->Show(Host(), _kit->Model("platform", [] { return BoardModels::Platform(false); }));
        _house = Host().Create<MeshRenderer>();
        _house->Host().SetLocalPosition({0, BoardModels::kPlatformTop, 0});
    }
    // Whose it is, its record says; one at a border may name a tile of another sector.
    _faction = plot.faction() ? plot.faction() : HexGrid::CubeIndexToFaction(index);
    _buildingId = plot.building_id();
    _house->mesh = _kit->Model(look.SettlementTemplate + std::to_string(level),
                               [&] { return BoardModels::Building(look.SettlementTemplate, level); });
    _house->SetMaterial(_kit->Plain(kWhite));
    const bool isHome = _model->Type() == SettlementType::Golden;
    const FactionColor team = isHome ? _model->DisplayPlayerFaction() : _faction;
    _house->SetMaterial(_kit->Plain(BoardModels::TeamColor(team)), 1);
    SetCompletionFill(plot.level() > 0
                          ? 1.f
                          : float(plot.contributed()) / float(std::max(plot.required_contributions(), 1)),
                      !isNew);
}

void BoardBuilding::SetCompletionFill(float part, bool isAnimated) {
    constexpr float kSize = 1.12f;  // of a finished one
    const glm::vec3 size(kSize, kSize * glm::mix(0.25f, 1.f, part), kSize);
    _fill.Kill();
    if (isAnimated)
        _fill = Scale(_house->Host(), size, 1);
    else
        _house->Host().SetLocalScale(size);
}

void BoardBuilding::ShowYield(const BuildingYield& yield) {
    _yield = yield;
    if (_yield.Harvestable() && !_sign) {
        _sign = Host().AddChild("Sign");
        _kit->Show(*_sign, _kit->Model("chit", BoardModels::Chit));
        auto& face = _kit->Show(*_sign, _kit->Model("chitFace", BoardModels::ChitFace));
        face.SetMaterial(_kit->Icon("harvest"));
        face.Host().SetLocalPosition({0, 0.7f, 0});
        face.castsShadow = false;
        _sign->SetRotation(FromEuler({0, _settlement->Yaw(), 0}) * FromEuler({-60, 0, 0}));
        _sign->SetLocalPosition({0, 13, 0});
        MoveLocalBy(*_sign, {0, 1.2f, 0}, 0.9f).SetEase(Ease::InOutSine).SetLoops(-1, Loop::Yoyo);
    }
    if (_sign) _sign->SetActive(_yield.Harvestable());
}

void BoardBuilding::ShowTime(const std::string& text) {
    if (!_time && text.empty()) return;
    if (!_time) {
        _time = Host().Create<TextRenderer>();
        _time->castsShadow = _time->solid = false;
        _time->Host().SetLocalPosition({0, 14, 0});
        _time->Host().SetRotation(FromEuler({40, _settlement->Yaw(), 0}));
    }
    _time->SetText(text, {.size = 32, .color = kWhite, .bold = true, .outline = 4, .outlineColor = kBlack});
}

void BoardBuilding::OnTapped() {
    if (_yield.Harvestable())
        _settlement->Collect(index);
    else
        _settlement->TapVertex(index, false);
}

void BuildPlot::Show(FactionColor faction) {
    _kit->Show(Host(), _kit->Model("plot", [] { return BoardModels::Platform(true); }), faction);
}
void BuildPlot::OnTapped() { _settlement->TapVertex(index, true); }

}  // namespace Orvex
