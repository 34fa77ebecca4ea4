#pragma once

#include "app/safety/WarningUi.h"

namespace Orvex {

class MapMoments;
struct MimeoActionFailedSignal;

// What players are told before they walk off, and what the server has to say about their account.
class MapWarnings : public Component {
public:
    void OnCreate() override;
    // Nobody needs to be told again to look around.
    void Skip() { _isLaunching = false; }

private:
    Task<> Warn(WarningType type);
    void OnFailure(const MimeoActionFailedSignal& failure);

    Inject<MapMoments> _moments;
    Inject<SafetyApi> _safety;
    Inject<WarningUi::Factory> _warnings;
    bool _isLaunching = true, _isBanned = false;
};

}  // namespace Orvex
