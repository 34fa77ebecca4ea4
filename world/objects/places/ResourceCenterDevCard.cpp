/*
 * Plays one won card from its appearance to the bag, as a chain of awaited animations. It waits in
 * the middle for a tap or a skip, and the caller gets control back when the card is hidden again.
 */
#include "world/objects/places/ResourceCenterDevCard.h"

#include "guide/ModuleSpawner.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/InventorySignals.h"
#include "world/IBottomLockupController.h"
#include "world/effects/Effects.h"

namespace Orvex {

Task<> ResourceCenterDevCard::Collect(std::string id) {
    static const CardLook kBack{.id = "back", .picture = "cards", .style = "art symbol"};
    const Card::CardProto* card = _cards->GetCardProtoById(id);
    if (!card) co_return;
    Node& place = _place->Host();
    _card->Show(kBack);
    // The same element serves the next card, and the last one left it moved, tilted and shrunk to
    // nothing.
    _place->Transform().SetAnchoredPosition({0, 0});
    place.SetLocalRotation({1, 0, 0, 0});
    place.SetLocalScale(glm::vec3(0.01f));
    _place->Show();
    co_await Scale(place, glm::vec3(1), 0.4f).SetEase(Ease::OutBack);

    // Counted after the card has grown, so an earlier skip doesn't turn it.
    const int skips = _effects->Skips();
    const Flow tap = _modules->Click(*_card->frame);
    co_await Until([&] { return !tap.Running() || skips != _effects->Skips(); });
    _hud->ChangeState(HudState::RewardsView);
    co_await _card->Reveal(*card);
    co_await _effects->Wait(1);
    _hud->ChangeState(HudState::RewardsView);  // counters that have ended meanwhile took it away

    // Measured from the middle: a viewport point (0.9, 0.1) on a 1000 by 2000 host gives (400,
    // -800).
    const glm::vec2 bag = (_effects->ViewportOf(_effects->bag) - 0.5f) * Host().AsRect()->Size();
    MoveAnchored(*_place, bag, 0.5f).SetEase(Ease::InBack);
    RotateLocalBy(place, {0, 0, -30}, 0.25f);
    co_await Scale(place, glm::vec3(0), 0.5f).SetEase(Ease::InQuad);
    Effects::Ping(_effects->bag);
    Fire(UIBagItemCollectedSignal{});
    _place->Hide();
}

}  // namespace Orvex
