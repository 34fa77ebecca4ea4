#pragma once

#include "engine/core/Component.h"
#include "protocol/Forward.h"

namespace Orvex::UI {

// The glare of a meter: every picture below, and the sparks.
class MeterFillUIVFXConfig : public Component {
public:
    void OnCreate() override { Initialize(_faction); }
    void Initialize(Faction::FactionColor faction);

private:
    Faction::FactionColor _faction{1};  // red
};

}  // namespace Orvex::UI
