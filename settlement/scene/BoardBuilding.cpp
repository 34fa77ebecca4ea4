/*
 * Shows what stands on the corners of a settlement's board: buildings with their platform, signs
 * and time, and open plots. BoardBuilding::Show must come first, since it makes the house that the
 * fill and the focus work on. Later calls update the same nodes; signs, bars, beam and time label
 * are made when first needed and then switched or changed. Taps go to the settlement or, for a
 * ripe building, out as a harvest signal.
 */
#include "settlement/scene/BoardBuilding.h"

#include "engine/core/Euler.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "settlement/scene/SettlementScene.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

void BuildingPlatform::ShowPlatform(bool isOpen, FactionColor faction) {
    auto& platform = _kit->Show(Host(), _kit->Platform(isOpen), faction);
    platform.Host().SetRotation(FromEuler({0, _settlement->Yaw(), 0}));
    UpdateBeam();
}

void BuildingPlatform::UpdateBeam() {
    std::vector<glm::vec3> land;
    for (const HexFaceIndex& face : Touches(index))
        if (const Rpc::HexTileProto* tile = _model->Tile(face); tile && tile->purchased())
            land.push_back(ToWorldPosition(face));
    // Of the faces around the corner only purchased ones count as land. One or two of them call
    // for the beam; none or three do not.
    const bool isNeeded = land.size() == 1 || land.size() == 2;
    if (!_beam && !isNeeded) return;
    if (!_beam) {
        _beam = Host().AddChild("Beam");
        _kit->Show(*_beam, _kit->Model("beam", BoardModels::Beam));
    }
    _beam->SetActive(isNeeded);
    if (!isNeeded) return;
    // With one face, front and back are the same and the middle is that face; with two it lies
    // halfway between them. The beam thus turns away from the land.
    const glm::vec3 away = ToWorldPosition(index) - (land.front() + land.back()) / 2.f;
    _beam->SetRotation(FromEuler({0, glm::degrees(std::atan2(away.x, away.z)), 0}));
}

void BoardBuilding::Show(const Rpc::BuildPlotProto& plot) {
    const bool isNew = !_house;
    if (isNew) {
        ShowPlatform(false, {});
        _house = Host().Create<MeshRenderer>();
        _house->Host().SetLocalPosition({0, BoardModels::kPlatformTop, 0});
    }
    // Whose it is, its record says; one at a border may name a tile of another sector.
    _faction = plot.faction() ? plot.faction() : HexGrid::CubeIndexToFaction(index);
    _buildingId = plot.building_id();
    // A building at level 0 is still going up and borrows the model of level 1.
    _house->mesh = _kit->Building(_buildingId, std::max(plot.level(), 1));
    ShowFocus();
    const bool isHome = _model->Type() == SettlementType::Golden;
    const FactionColor team = isHome ? _model->DisplayPlayerFaction() : _faction;
    _house->SetMaterial(_kit->Plain(TeamColor(team)), 1);
    // At level 0 with 3 of 12 contributions the fill is 0.25, and from level 1 on it is full. The
    // divisor is at least 1, so a requirement of 0 does no harm. The first showing sets the size
    // at once; later ones grow to it.
    SetCompletionFill(plot.level() > 0
                          ? 1.f
                          : float(plot.contributed()) / float(std::max(plot.required_contributions(), 1)),
                      !isNew);
}

void BoardBuilding::SetCompletionFill(float part, bool isAnimated) {
    constexpr float kSize = 1.12f;  // of a finished one
    // Only the height follows the fill, from a quarter at 0 to the whole at 1, so a house just
    // begun can still be seen.
    const glm::vec3 size(kSize, kSize * glm::mix(0.25f, 1.f, part), kSize);
    // Stops the earlier growth, which would otherwise go on setting the scale against the new one.
    _fill.Kill();
    if (isAnimated)
        _fill = Scale(_house->Host(), size, 1);
    else
        _house->Host().SetLocalScale(size);
}

void BoardBuilding::ShowFocus() { _house->SetMaterial(_kit->Plain(_settlement->TintOf(_faction))); }

Node& BoardBuilding::AddSign(const glm::vec3& at, float pitch) {
    Node& sign = Host().AddChild("Sign");
    sign.SetLocalPosition(at);
    // The sign is tilted first and then turned by the settlement's yaw.
    sign.SetRotation(FromEuler({0, _settlement->Yaw(), 0}) * FromEuler({pitch, 0, 0}));
    return sign;
}

void BoardBuilding::ShowYield(const BuildingYield& yield) {
    _yield = yield;
    if (_yield.Harvestable() && !_sign) {
        _sign = AddSign({0, 13, 0}, -60);
        _kit->Show(*_sign, _kit->Model("chit", BoardModels::Chit));
        auto& face = _kit->Show(*_sign, _kit->Model("chitFace", BoardModels::ChitFace));
        face.SetMaterial(_kit->Icon("harvest"));
        face.Host().SetLocalPosition({0, 0.7f, 0});
        face.castsShadow = false;
        // Goes up and down without end, so it is started once, with the sign, and not at each
        // update.
        MoveLocalBy(*_sign, {0, 1.2f, 0}, 0.9f).SetEase(Ease::InOutSine).SetLoops(-1, Loop::Yoyo);
    }
    if (_sign) _sign->SetActive(_yield.Harvestable());

    // A yield that can be harvested shows the sign instead of the bar, so the two are not active
    // together.
    const bool isUnderWay = _yield.Produces && !_yield.Harvestable();
    if (isUnderWay && !_progress) {
        _progress = AddSign({0, 11.5f, 0}, 40);
        const auto add = [this](const Color& color, float before) {
            auto& bar = _kit->Show(*_progress, _kit->Model("bar", BoardModels::Bar));
            bar.SetMaterial(_kit->Plain(color));
            bar.castsShadow = false;
            bar.Host().SetLocalPosition({-BoardModels::kBarLength / 2, 0, -before});
            return Ref<Node>(bar.Host());
        };
        add(Rgb(0x3A3024), 0);
        // Set off by 0.1 so that it doesn't lie in the same plane as the dark bar behind it.
        _made = add(Rgb(0xFFD75E), 0.1f);
    }
    if (_progress) _progress->SetActive(isUnderWay);
    // At least 0.02, so a sliver shows even at the very start.
    if (isUnderWay) _made->SetLocalScale({std::max(_yield.Progress, 0.02f), 0.7f, 1});
}

void BoardBuilding::ShowTime(const std::string& text) {
    // Without a label an empty text makes none; with one it goes on and clears it.
    if (!_time && text.empty()) return;
    if (!_time) {
        _time = Host().Create<TextRenderer>();
        _time->castsShadow = _time->solid = false;
        _time->Host().SetLocalPosition({0, 12.8f, 0});
        _time->Host().SetRotation(FromEuler({40, _settlement->Yaw(), 0}));
    }
    _time->SetText(text, {.size = 13, .color = kWhite, .bold = true, .outline = 2, .outlineColor = kBlack});
}

void BoardBuilding::OnTapped() {
    // Nothing is passed on during a harvest or while the settlement takes no taps on corners.
    if (IsHarvestSequenceRunning() || !_settlement->CanTapVertices()) return;
    if (_yield.Harvestable())
        Fire(HarvestBuildingSignal{index});
    else
        _settlement->TapVertex(index, false);
}

void BuildPlot::Show(FactionColor faction) {
    ShowPlatform(true, faction);
    _rays = Host().Create<BuildPlotParticleSystem>();
}
// The flag tells an open plot from a standing building, which passes false.
void BuildPlot::OnTapped() { _settlement->TapVertex(index, true); }

}  // namespace Orvex
