#include "settlement/scene/TownHall.h"

#include "settlement/scene/SettlementScene.h"

namespace Orvex {

void TownHall::Show(int level, FactionColor faction) {
    constexpr int kHighest = 5;
    level = std::clamp(level, 1, kHighest);
    const auto model =
        _kit->Model("townHall" + std::to_string(level), [&] { return BoardModels::TownHall(level); });
    if (!_model) _model = _kit->Show(Host(), model);
    _model->mesh = model;
    _model->SetMaterial(_kit->Plain(BoardModels::TeamColor(faction)), 1);
}

void TownHall::OnTapped() { _settlement->TapFace({}); }

}  // namespace Orvex
