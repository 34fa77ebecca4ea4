/*
 * A bobbing arrow over a board piece that passes taps on to it through its own touch area, since
 * the marker itself lets touches through.
 */
#include "settlement/construction/QuickActionArrow.h"

#include "engine/core/FrameLoop.h"
#include "settlement/scene/BoardPiece.h"

namespace Orvex {

void QuickActionArrow::OnJoin() {
    PlaceMarker::OnJoin();
    SetStyle("avatar gold");
    SetIcon("down");
    // Small and close, so that it doesn't lie over another piece.
    Transform().SetSize({60, 60});
    Transform().SetPadding(glm::vec4(10));
    height = 6;
    auto& finger = Host().Create<TouchArea>();
    finger.Transform().Fill();
    finger.Clicked.Add(*this, [this] {
        if (auto* piece = target ? target->Get<BoardPiece>() : nullptr) piece->OnTapped();
    });
}

void QuickActionArrow::OnLateUpdate() {
    // Swings between 8 and 24, and is set before the base class places the marker.
    screenOffset.y = 16 + 8 * std::sin(float(Loop().clock.gameTime) * 6);
    PlaceMarker::OnLateUpdate();
}

}  // namespace Orvex
