#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

struct IPoiDepletedTimer;

// A button that is in sight as long as its settlement can be harvested.
class DiceSpawner : public Component {
public:
    std::string Uid;  // of the settlement

    void Enable() { FadeTo(true); }
    void Disable() { FadeTo(false); }
    void SpawnDiceController() { Disable(); }

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool IsHarvestable() const;
    void FadeTo(bool isEnabled);

    Slot<CanvasGroup> _group{this, "group"};
    Slot<Button> _spawnButton{this, "spawnButton"};
    Inject<IPoiDepletedTimer> _timer;
    Tween _fade;
};

}  // namespace Orvex
