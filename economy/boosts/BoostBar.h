#pragma once

#include "economy/boosts/BoostWidget.h"

namespace Orvex {

class OrvexTelemetry;
class ScreenHistoryManager;

// Whether more boosts can be started has been looked at anew.
struct AddBoostUpdated {};

// The boosts that run, and the way to start more. For the map as it is; the screen of a place names that:
// `_boosts->SetPlace(entity);`
class BoostBar : public Component {
public:
    void SetPlace(PlaceEntity place);
    const PlaceEntity& Place() const { return _place; }  // as it was last heard of
    // Opens the choice.
    void AddBoost();
    bool Runs(Modifier::ModifierType type) const { return _running->SecondsLeft(type, _place); }
    bool CanAddBoost() const { return _canAdd; }
    int AmountBoostsCanAdd() const { return _playable; }

    void OnCreate() override;
    void OnEnable() override;

private:
    void Refresh();
    void OnPlace(const StaticMapEntityUpdated& signal);

    Slot<Row> _boosts{this, "boosts"};
    Slot<Button> _addButton{this, "addButton"};
    Slot<Label> _count{this, "count"};
    Inject<CardApi> _cards;
    Inject<DevCardCollection> _collection;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<RunningBoosts> _running;
    Inject<ScreenHistoryManager> _history;
    PlaceEntity _place;
    int _playable = 0;
    bool _canAdd = false;
};

}  // namespace Orvex
