/*
 * Shows the sheet of a place and switches it between two sides: exploring when the player is in
 * range, sending the totem when not. OnOpen stores the entity and the range before the first
 * Update, because Refresh reads both. While the sheet is open the range is followed, and Turn
 * swaps the sides behind a short slide. Both ways out, Explore and UseTotem, end in the base
 * class's Leave.
 */
#include "world/objects/panels/PoiInteractionUi.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/WorldSignals.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapObjects.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

static const ShownBy<PoiInteractionUi> kRow{kPoiInteraction,
                                            {.behind = Behind::Screen, .hud = HudState::PoiInteraction}};

void PoiInteractionUi::OnCreate() {
    PoiPanel::OnCreate();
    // Overrides the base's 0.3 seconds; Leave hands it to the tap limiter.
    _restSeconds = 0.55f;
    const int cost = _gmt->TotemMoveCost();
    constexpr char kPaying[] = "<b>PAYING {0} <sprite name=\"totem\"> ...</b>";
    _paying->SetText(cost < 1 ? "" : Scope().Get<PlatformAPI::LocalizationManager>().Format(kPaying, cost));
    // Taken before any slide has moved the panel, since OnOpen and Turn compute their positions
    // from it.
    _home = _panel->Transform().AnchoredPosition();
    OnTap(_exploreButton, &PoiInteractionUi::Explore);
    OnTap(_useTotemButton, &PoiInteractionUi::UseTotem);
    OnTap(_fabledHarvestButton, [this] {
        OpenScreenSignal signal = kFabledHarvestJoin.With(_entity);
        signal.CloseCurrentScreen = true;  // a harvest ends on the map
        Fire(signal);
    });
}

void PoiInteractionUi::OnOpen(const MapEntity& entity) {
    if (!entity) return GoBack();
    _entity = entity;
    if (_entity->has_static_object()) ShowPlace(_entity->static_object());
    _inRange = IsInRange();
    Update();
    // The panel starts 720 below its resting place and slides up in half a second, already filled
    // in by the Update above.
    _panel->Transform().SetAnchoredPosition(_home - glm::vec2(0, 720));
    _slide = MoveAnchored(*_panel, _home, 0.5f);
}

// Not while the totem is under way.
void PoiInteractionUi::OnUpdate() {
    if (_entity && !IsBusy() && std::exchange(_inRange, IsInRange()) != _inRange) Turn();
}

// One side of it goes down, the other comes up.
void PoiInteractionUi::Turn() {
    constexpr float kSeconds = 0.25f;
    const glm::vec2 below = _home - glm::vec2(0, _panel->Transform().Height());
    // A slide still running would pull the same panel towards another position.
    _slide.Kill();
    // The contents change at the lowest point, when the panel has gone down by its own height:
    // 0.125 seconds down, Update, 0.125 seconds up.
    _slide = Sequence(*this)
                 .Append(MoveAnchored(*_panel, below, kSeconds / 2))
                 .Call([this] { Update(); })
                 .Append(MoveAnchored(*_panel, _home, kSeconds / 2))
                 .Run();
}

bool PoiInteractionUi::IsInRange() const {
    // A place that the map doesn't find counts as out of range.
    const IPoiEnterable* place = _entity ? _mapObjects->FindEnterable(_entity->id()) : nullptr;
    return place && place->InRange();
}
bool PoiInteractionUi::HasEnough() const { return _inventory->Balances().totem() >= _gmt->TotemMoveCost(); }

void PoiInteractionUi::Refresh() {
    const bool canSend = !_inRange && _totems->IsTotemTutorialCompleteAndReady();
    _title->SetTextKey(_inRange  ? "You are there!"
                       : canSend ? "Too far away. Send your totem?"
                       : _totems->IsTotemFeatureAvailable()
                           ? "Too far away. Walk there, or get to know your totem."
                           : "Too far away. Walk there to look at it.");
    // canSend requires being out of range, so the explore and totem buttons never show together.
    // Both are hidden when the player is far away and the totem isn't ready.
    _exploreButton->Show(_inRange);
    _useTotemButton->Show(canSend);
    _totem->Show(canSend);
    _useTotemButton->SetTextKey(HasEnough() ? "Send totem" : "Get tokens");
    // When nothing can be sent, a cost of 0 with "enough" hides both the price and the hint. With
    // a cost of 3 and a balance of 1, the price is hidden and the hint names the 3 tokens.
    ShowCost(canSend ? _gmt->TotemMoveCost() : 0, !canSend || HasEnough(),
             "Moving your totem costs <tag>{0}<off> tokens.");
    _fabledHarvestButton->Show(!_inRange && CanOpen(*this, kFabledHarvestJoin) &&
                               _fabledHarvests->CanEnter(_entity->static_object()));
}

void PoiInteractionUi::Explore() {
    if (!_inRange) return;
    Leave();
    // Looked up again at this moment, as the place may no longer be found; then the panel has
    // simply left.
    if (IPoiEnterable* place = _mapObjects->FindEnterable(_entity->id())) place->EnterPoi();
}

// Once the totem is there, the place opens by itself.
Task<> PoiInteractionUi::UseTotem() {
    // With too few tokens the same button reads "Get tokens" and leads to the shop instead.
    if (!HasEnough()) {
        Leave();
        Open(kIapShop, {"general:minigames"});
        co_return;
    }
    const bool sent = co_await Ask([this] { return _totems->PlaceTotem(_entity->id()); });
    if (sent) Leave();
}

}  // namespace Orvex
