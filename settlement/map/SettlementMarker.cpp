/*
 * Runs a settlement on the map through its idle turning, its dice and the player's visit. Visit
 * sets _opened, announces the opening and waits for the panel to end; Leave then takes all of that
 * back. While _opened is set, taps are refused and OnUpdate watches the player's distance instead
 * of turning the town.
 */
#include "settlement/map/SettlementMarker.h"

#include "engine/core/Euler.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/math/Random.h"
#include "runtime/media/SoundManager.h"
#include "settlement/scene/SettlementPoiParticleSystem.h"
#include "world/WorldSignals.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

void SettlementMarker::OnCreate() {
    constexpr float kDiceSize = 1.4f;  // to be seen from far away
    // Chosen before Place::OnCreate, so that the angle is ready if OnShown is called from there.
    _yaw = 60 * float(OrvRandom::Range(0, 6));
    Place::OnCreate();
    GreetWhoComes();
    _dice = Host().Create<SettlementPoiParticleSystem>(kDiceSize);
    _dice->Host().SetLocalPosition({0, MapModels::kTileHeight + MapModels::kStepHeight, 0});
    _dice->SetUid(_entity->id());
    _dice->ChangeDiceHeight(Level());
    On<SetTapEnabled>([this](const SetTapEnabled& signal) {
        if (signal.SettlementId == _entity->id()) _canBeTapped = signal.Enabled;
    });
}

bool SettlementMarker::Rests() { return !_timer->IsHarvestable(PoiType::Settlement, _entity->id()); }
float SettlementMarker::RestProgress() { return _timer->CooldownProgress(_entity->id(), false); }

void SettlementMarker::OnShown() {
    Body().SetLocalRotation(FromEuler({0, _yaw, 0}));
    // OnShown may run before OnCreate has made the dice; OnCreate then sets their height itself.
    if (_dice) _dice->ChangeDiceHeight(Level());
}

// While somebody is near, the town turns slowly.
void SettlementMarker::OnUpdate() {
    Place::OnUpdate();
    constexpr float kDegreesASecond = 10;
    if (_opened) return WatchPlayer();
    if (!InRange()) return;
    // Scaled by the frame's time, a full turn takes 36 seconds at any frame rate. The angle is
    // kept in _yaw so that OnShown can give it to a new body.
    _yaw += kDegreesASecond * Loop().clock.delta;
    Body().SetLocalRotation(FromEuler({0, _yaw, 0}));
}

// Tells once for each departure that the player is far away; only coming back into range arms it
// again. The limit of 2000 is a distance of about 44.7, and between the range and that limit
// nothing changes.
void SettlementMarker::WatchPlayer() {
    constexpr float kFarAway = 2000;  // squared
    if (InRange()) {
        _wayOutOfRange = false;
    } else if (!_wayOutOfRange && Range().SqrLen() > kFarAway) {
        _wayOutOfRange = true;
        Fire(SettlementOutOfRange{});
    }
}

// Not again when it has just been there.
bool SettlementMarker::AsksTotem() { return !_totems->InsideGracePeriod(_entity->id(), true); }

void SettlementMarker::OnAsked(bool opened) {
    if (opened)
        Fire(SettlementInteractionOpened{_entity->has_personal_settlement(), Host(), IsLocalRegion()});
    else
        Fire(SettlementInteractionClosed{});
}

Task<> SettlementMarker::Visit() {
    // This comes before _opened is set, so a refused visit leaves nothing to undo.
    if (_sight->Holds(kPlaceOpen)) co_return;  // one at a time
    _opened = true;
    const bool isPersonal = _entity->has_personal_settlement(), isSolo = _entity->has_solo_settlement();
    if (!isPersonal) Fire(SettlementEnterStarted{isSolo});
    _sound->PlaySfx("gn_menu_board_slide_in_out_medium");
    Fire(SettlementOpened{.Personal = isPersonal,
                          .Solo = isSolo,
                          .Position = Host().Position(),
                          .LocalRegion = !isPersonal && !isSolo && IsLocalRegion(),
                          .Transform = Host()});
    OnVisit(true);
    co_await OpenPanel(Screen());
    Leave();
    _sound->PlaySfx("wm_poi_whoosh_out");
    RefreshState(true);
}

void SettlementMarker::Leave() {
    // With _opened cleared, OnDestroy doesn't announce the closing a second time. If the marker
    // goes while the panel is still open, OnDestroy does call this, so that listeners get their
    // SettlementClosed.
    _opened = _wayOutOfRange = false;
    Fire(SettlementClosed{_entity->has_personal_settlement()});
    OnVisit(false);
}

void SettlementMarker::OnDestroy() {
    if (_opened) Leave();
}

}  // namespace Orvex
