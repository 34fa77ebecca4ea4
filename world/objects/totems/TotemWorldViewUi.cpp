#include "world/objects/totems/TotemWorldViewUi.h"

#include "world/WorldSignals.h"
#include "world/objects/totems/TotemPieceController.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<TotemWorldViewUi> kRow{kTotemWorld,
                                            {.behind = Behind::Screen, .hud = HudState::WorldViewTotem}};

void TotemWorldViewUi::OnCreate() { OnTap(_exitButton, &TotemWorldViewUi::OnBackKey); }

void TotemWorldViewUi::OnOpen() {
    _instruction.Begin([this] { return Instruct(); });
    _hand.End();
    if (TotemPieceController* piece = _totems->MainTotemPieceController();
        piece && _totems->IsFirstVisitDue())
        _hand = _modules->Hand(piece->CameraTransform());
}

Task<> TotemWorldViewUi::Instruct() {
    Fade(*_worldOverlay, 1, 0.25f);
    co_await Seconds(1.5);
    Fade(*_worldOverlay, 0, 0.25f);
}

void TotemWorldViewUi::OnBackKey() { _totems->DeactivateTotemMode(); }

}  // namespace Orvex
