/*
 * Keeps a row of the boosts that run for the player or at one place, and decides whether the
 * button for more is shown. A new place, a changed inventory and a timer all lead to Refresh,
 * which sorts the kinds that work here into running ones and ones that could be started. It draws
 * both and fires AddBoostUpdated last, so that a listener reads CanAddBoost and AmountBoostsCanAdd
 * with their new values.
 */
#include "economy/boosts/BoostBar.h"

#include "app/screens/ScreenHistoryManager.h"
#include "economy/EconomySignals.h"
#include "economy/cards/DevCardCollection.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/CardApi.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

void BoostBar::OnCreate() {
    _addButton->Clicked.Add(*this, &BoostBar::AddBoost);
    On(&BoostBar::OnPlace);  // also while the choice lies over it
}

void BoostBar::AddBoost() {
    if (_telemetry && _history->CurrentScreenId() == "ResourceCenter")
        _telemetry->RecordLevel<BoostButtonResourceCenterClickedTelemetryProto>();
    else if (_telemetry)
        _telemetry->RecordLevel<BoostButtonWorldViewClickedTelemetryProto>();
    Fire(kBoosts.With({.place = _place, .from = _addButton->Host()}));
}

void BoostBar::SetPlace(PlaceEntity place) {
    _place = std::move(place);
    Refresh();
}

void BoostBar::OnEnable() {
    On<InventoryApiUpdatedSignal>(&BoostBar::Refresh);
    // The time left falls without a signal for it, so the row is also looked at once a second.
    DelayedCall(*this, 1, [this] { Refresh(); }).SetLoops(-1);
    Refresh();
}

// After a failed request the fallback entity is used. An update that brings no entity, or one with
// another id, changes nothing.
void BoostBar::OnPlace(const StaticMapEntityUpdated& signal) {
    const PlaceEntity& known = signal.Response.Success() ? signal.Entity : signal.FallbackEntity;
    if (known && _place && known->id() == _place->id()) SetPlace(known);
}

void BoostBar::Refresh() {
    // Indexed by BoostType, so the order must stay that of the enum: ResourceCenter is 3 and gets
    // BOOST_SCREEN_RC.
    static constexpr FeatureFlags kFlags[] = {{},
                                              FeatureFlags::BOOST_SCREEN_PLAYER,
                                              FeatureFlags::BOOST_SCREEN_SETTLEMENT,
                                              FeatureFlags::BOOST_SCREEN_RC};
    const BoostType where = RunningBoosts::TypeFor(_place);
    std::vector<Modifier::ModifierType> running;
    _playable = 0;
    _canAdd = false;
    for (const BoostKind& kind : AllBoostKinds()) {
        if (kind.where != where) continue;
        if (_running->SecondsLeft(kind.modifier, _place)) {
            running.push_back(kind.modifier);
            continue;
        }
        if (kind.modifier == Modifier::CHIT_WILDCARD) continue;  // has a way of its own
        _canAdd = true;
        // Counts different cards, not copies: three copies of one and one copy of another add 2.
        for (const Card::CardProto& card : _cards->CardList())
            if (card.modifier_type() == kind.modifier && !card.inactive())
                _playable += _collection->CountHeld(card.id()) > 0;
    }
    _boosts->Show<BoostWidget>(running.size(), [&](BoostWidget& widget, size_t i) {
        widget.Show(running[i], _place);
        widget.SetNarrow(running.size() > 2);
    });
    _addButton->Show(_canAdd && _gameMaster->IsFeatureEnabled(kFlags[int(where)]));
    _count->Show(_playable > 0);
    _count->SetText("x" + std::to_string(_playable));
    Fire(AddBoostUpdated{});
}

}  // namespace Orvex
