/*
 * Fades a settlement's harvest button in and out. The group starts hidden, each update asks the
 * depletion timer whether it may appear, and a click fades it out.
 */
#include "settlement/harvest/DiceSpawner.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "world/objects/PoiDepletedTimer.h"

namespace Orvex {

void DiceSpawner::OnCreate() {
    _group->SetShown(false);
    _spawnButton->Clicked.Add(*this, [this] { SpawnDiceController(); });
}

void DiceSpawner::OnStart() {
    Log::Info(Format("settlement {0} is harvestable:  {1}", Uid, IsHarvestable()));
}
void DiceSpawner::OnUpdate() {
    if (!_group->Interactable() && IsHarvestable()) Enable();
}

bool DiceSpawner::IsHarvestable() const { return _timer->IsHarvestable(PoiType::Settlement, Uid); }

void DiceSpawner::FadeTo(bool isEnabled) {
    _group->SetBlocksTouches(isEnabled);
    // Takes effect at once, not when the fade ends: OnUpdate reads this flag, and would otherwise
    // restart the fade every frame.
    _group->SetInteractable(isEnabled);
    _fade.Kill();
    _fade = Fade(*_group, isEnabled ? 1 : 0, 0.5f);
}

}  // namespace Orvex
