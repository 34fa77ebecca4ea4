/*
 * Plays the reveal of one card as a single coroutine: out of the sleeve, a short punch, a wait
 * while paused, then the flight into the backpack. It ends when the next card may come, which
 * takes a tap on the draw button if cards remain.
 */
#include "economy/cards/LockedDevCardVisuals.h"

#include "engine/core/Flow.h"
#include "engine/core/Log.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

void LockedDevCardVisuals::OnCreate() {
    _card->SetLarge();
    _card->Host().SetParent(_rig->inside->Host());
    // FoldAt() builds on this height, so it is taken from the real rig before anything moves.
    _rig->paper.sleeveInnerBaseHeight = _rig->Host().AsRect()->Height();
    _backpack->SetAlpha(0);
    _drawButton->Hide();
}

// The flap opens, then the sleeve slips off.
Task<> LockedDevCardVisuals::Unwrap() {
    // Goes 40 past the limit, so the paper stretches a little at the end.
    co_await MoveAnchored(*_rig->flapCtrl, {0, _rig->paper.flapCtrlLimit + 40}, 0.45f)
        .SetEase(Ease::InOutCubic);
    // Not awaited: the shadow shrinks while the sleeve slides away.
    Scale(_rig->shadowCtrl->Host(), glm::vec3(0.9f), 0.4f);
    co_await MoveAnchored(*_rig->sleeveCtrl, {0, -2700}, 0.45f).SetEase(Ease::InCubic);
}

Task<> LockedDevCardVisuals::PlayReveal(const Card::CardProto& card, int cardsRemaining) {
    if (std::exchange(_hasRevealed, true)) {
        Log::Error("PlayReveal() called more than once on the same card.");
        co_return;
    }
    _skip->AllowSkipping();
    _sound->PlaySfx("inv_research_card_reveal");
    _card->Show(card);
    co_await Unwrap();
    Node& flying = _card->frame->Host();
    co_await PunchScale(flying, glm::vec3(0.1f), 0.6f);
    // A pause must be set by now to have an effect; later ones do not stop the flight.
    co_await Until([this] { return !_pauseAnimation; });

    constexpr float kCollectDelay = 0.3f, kCollectDuration = 0.5f;
    co_await Fade(*_backpack, 1, kCollectDelay);
    Scale(flying, glm::vec3(0.2f), kCollectDuration).SetEase(Ease::InCubic);
    const glm::vec2 way = _backpack->Transform().WorldArea().Center() - flying.AsRect()->WorldArea().Center();
    co_await Move(flying, flying.Position() + glm::vec3(way, 0), kCollectDuration).SetEase(Ease::InCubic);
    Fire(UIBagItemCollectedSignal{false});
    _card->Host().SetActive(false);

    if (cardsRemaining > 0) {
        // Skipping ends before the wait for the player's tap.
        _skip->StopSkipping();
        _drawButton->Show();
        Fade(*_backpack, 0, 1).SetEase(Ease::InCubic);
        co_await Next(_drawButton->Clicked);
        _sound->PlaySfx("inv_card_draw");
        _drawButton->Hide();
        co_await Seconds(0.3);
        _sound->PlaySfx("gn_menu_board_slide_in_out_short");
    } else {
        co_await Seconds(0.1);
    }
    _skip->StopSkipping();
}

}  // namespace Orvex
