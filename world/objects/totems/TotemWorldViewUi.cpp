/*
 * Greets the player on entering the totem's view with a text that fades in and out, and sets a
 * hand over the totem's place while the first visit is due. Leaving goes through the controller,
 * whose DeactivateTotemMode fires the signal that closes this screen.
 */
#include "world/objects/totems/TotemWorldViewUi.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "world/WorldSignals.h"
#include "world/objects/totems/TotemPieceController.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<TotemWorldViewUi> kRow{kTotemWorld,
                                            {.behind = Behind::Screen, .hud = HudState::WorldViewTotem}};

void TotemWorldViewUi::OnCreate() { OnTap(_exitButton, &TotemWorldViewUi::OnBackKey); }

void TotemWorldViewUi::OnOpen() {
    _instruction.Begin([this] { return Instruct(); });
    // Clears the hand of an earlier opening, since the conditions below may no longer hold.
    _hand.End();
    if (TotemPieceController* piece = _totems->MainTotemPieceController();
        piece && !piece->TotemEntity().poi_id().empty() && _totems->IsFirstVisitDue()) {
        // Made once as a child of the piece and reused on later openings.
        if (!_place) _place = piece->Host().AddChild("Place");
        _place->SetLocalPosition({0, 5, 10});  // which it looks at
        _hand = _modules->Hand(*_place);
    }
}

Task<> TotemWorldViewUi::Instruct() {
    Fade(*_worldOverlay, 1, 0.25f);
    co_await Seconds(1.5);
    Fade(*_worldOverlay, 0, 0.25f);
}

void TotemWorldViewUi::OnBackKey() { _totems->DeactivateTotemMode(); }

}  // namespace Orvex
