/*
 * Builds a frame of six pieces around a tile for sale and lights as many as the contributions have
 * earned. Show creates the parts and has to come before the other calls; Open then makes the frame
 * full size and paler where unlit. The count _shownPieces tells how many pieces are lit now, and
 * LightUp moves it step by step to its goal.
 */
#include "settlement/scene/PurchasableTileOutline.h"

#include "engine/core/Euler.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/SettlementScene.h"
#include "world/looks/TeamColor.h"
#include "world/scene/ConditionalSpeedBehaviour.h"

namespace Orvex {

void PurchasableTileOutline::Show(FactionColor faction) {
    const Color team = TeamColor(faction);
    _lit = glm::mix(team, kWhite, 0.12f);
    _unlit = glm::mix(team, kWhite, 0.65f);
    const auto piece = _kit->Model("outline", BoardModels::OutlinePiece);
    for (size_t i = 0; i < _pieces.size(); ++i) {
        _pieces[i] = _kit->Show(Host(), piece);
        _pieces[i]->Host().SetLocalRotation(FromEuler({0, float(i) * 60, 0}));
        _pieces[i]->Host().SetLocalScale({1, 0.4f, 1});
    }
    auto& ground = _kit->Show(Host(), _kit->Model("outlineGround", BoardModels::OutlineGround));
    ground.SetMaterial(_kit->Plain(glm::mix(team, kWhite, 0.72f)));
    _ground = ground.Host();
    _chevron = Host().AddChild("Chevron", false);
    _chevron->SetLocalPosition({0, 3, 0});
    _chevron->SetLocalRotation(FromEuler({0, _settlement->Yaw(), 0}) * FromEuler({40, 0, 0}));
    _kit->Show(*_chevron, _kit->Model("chevron", BoardModels::Chevron)).SetMaterial(_kit->Plain(_lit));
    Offer(false);
    UpdateProgress();
    Drop(0.5f, Ease::InCubic);
    Grow(1);
}

void PurchasableTileOutline::Open() {
    _unlit = Rgb(0xFFFDF6);
    for (int i = 0; i < int(_pieces.size()); ++i) {
        _pieces[size_t(i)]->Host().SetLocalScale(glm::vec3(1));
        Light(i, i < _shownPieces);
    }
}

void PurchasableTileOutline::UpdateProgress() {
    const auto [made, needed] = BoardRules::ContributionsTo(*_model, index);
    // Rounds down: 2 of 5 contributions light 12 / 5 = 2 pieces, and the sixth lights only when
    // all are made.
    const int lit = int(_pieces.size()) * std::clamp(made, 0, needed) / needed;
    // A running animation stops where it is, and the next one goes on from _shownPieces.
    _lighting.Stop();
    // The first call paints every piece at once, the unlit ones too, as none has its colour yet.
    if (_shownPieces >= 0)
        _lighting = LightUp(lit);
    else
        for (_shownPieces = 0; _shownPieces < int(_pieces.size()); ++_shownPieces)
            Light(_shownPieces, _shownPieces < lit);
    if (!_lighting.Running()) _shownPieces = lit;
}

// One after the other: many in the time of one.
Task<> PurchasableTileOutline::LightUp(int lit) {
    const float piece = 0.5f / std::abs(ConditionalSpeedBehaviour::SpeedFor(_shownPieces, lit));  // seconds
    while (_shownPieces != lit) {
        const bool more = _shownPieces < lit;
        // Going from 2 to 4 lights pieces 2 and 3; going back counts down first and so darkens 3,
        // then 2.
        more ? Light(_shownPieces++, true) : Light(--_shownPieces, false);
        co_await Seconds(piece);
    }
}

void PurchasableTileOutline::Light(int piece, bool on) {
    _pieces[size_t(piece)]->SetMaterial(_kit->Plain(on ? _lit : _unlit));
}

void PurchasableTileOutline::Offer(bool isOffered, bool hasArrow) {
    _ground->SetActive(isOffered);
    _chevron->SetActive(isOffered && hasArrow);
}

void PurchasableTileOutline::Spin(bool isSpinning) {
    _spin.Kill();
    _spin = isSpinning ? RotateLocalBy(Host(), {0, 360, 0}, 5).SetLoops(-1)
                       : RotateLocal(Host(), glm::quat(1, 0, 0, 0), 1.5f);
}

Task<> PurchasableTileOutline::Leave(float seconds) {
    constexpr float kRise = 2.5f;
    // The base kills the piece's own move tween, so the rise is started after it. Leave is not
    // virtual: this one runs only when called through this type.
    Task<> leaving = BoardPiece::Leave(seconds);
    MoveLocal(Host(), RestingPlace() + glm::vec3(0, kRise, 0), seconds);
    return leaving;
}

void PurchasableTileOutline::OnTapped() { _settlement->TapFace(index); }

}  // namespace Orvex
