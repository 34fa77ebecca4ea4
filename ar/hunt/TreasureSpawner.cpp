/*
 * Keeps a sign beside a place on the map while a treasure map leads there, and takes a tap on it
 * to the hunt screen. Watch looks once a second and puts up or destroys the sign. The tap runs
 * Init, which stops quietly at the first condition that isn't met.
 */
#include "ar/hunt/TreasureSpawner.h"

#include "app/safety/WarningUi.h"
#include "ar/hunt/HuntModels.h"
#include "ar/hunt/TreasureHunter.h"
#include "economy/cards/TreasureMaps.h"
#include "engine/core/Flow.h"
#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "sightframe/kit/ARCapabilityChecker.h"
#include "world/looks/MapLook.h"
#include "world/objects/MapObjects.h"
#include "world/scene/HideWhenPOIOpens.h"

namespace Orvex {

TreasureSpawner::TreasureSpawner(MapEntity place) : _poiId(place->id()) {}

Task<> TreasureSpawner::Watch() {
    for (;; co_await Seconds(1)) {
        const bool isTreasureThere = _maps->LeadTo(_poiId);
        // Both branches count on _sign reading as empty once its node is destroyed; nothing resets
        // it by hand.
        if (isTreasureThere && !_sign) PutUpSign();
        if (!isTreasureThere && _sign) _sign->Destroy();
    }
}

void TreasureSpawner::PutUpSign() {
    _sign = Host().AddChild("Treasure");
    _sign->SetLocalPosition({9.5f, 0, -6});
    _sign->Add<HideWhenPOIOpens>().minds |= kPlacing | kMiniGame;
    Node& model = _look->Put(*_sign, _look->Model(&HuntModels::Sign), Use::Now);
    model.SetLocalScale(glm::vec3(0.01f));
    Scale(model, glm::vec3(1), 0.5f).SetEase(Ease::OutBack);
    _sign->Add<Collider>().SetBox({7, 10, 6}, {0, 5, 0});
    _sign->Add<TapGesture>().Tapped.Add(*this, [this] {
        // Further taps are ignored while Init is still waiting, or each would bring up a warning
        // of its own.
        if (!_asking.Running()) _asking = Init();
    });
}

Task<> TreasureSpawner::Init() {
    IPoiEnterable* place = _objects->FindEnterable(_poiId);
    if (!place) co_return;
    if (!place->InRange()) {
        place->EnterPoi();  // tells how to get there
        co_return;
    }
    // The answer isn't used here, but the check is finished before CanBeHunted is asked.
    co_await _phone->CheckCapabilityAndSupport();
    if (!_maps->CanBeHunted()) co_return;
    Scope().Get<StoredSettings>().SetInt("Orv.Tutorial.ARTreasureHunter", 1);
    const Ref<WarningUi> warning = Scope().Get<WarningUi::Factory>().Create(WarningType::AugmentedReality);
    co_await Next(warning->OkSelected);
    co_await Until([&warning] { return !warning; });  // it leads back to the map first
    Log::Info("Spawning AR Treasure Hunter");
    Fire(kArTreasureHunter.With(_poiId));
}

}  // namespace Orvex
