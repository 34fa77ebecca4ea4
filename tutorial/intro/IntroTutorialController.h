#pragma once

#include "app/screens/Screen.h"
#include "guide/IntroTutorial.h"
#include "protocol/Forward.h"
#include "tutorial/intro/IntroTutorialBottomLockupController.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

// A lesson in building, to which no other screen leads. Its town stands on this device alone: the player
// builds a first card there, sees what it brings, and is back on the map. `open IntroTutorial`
class IntroTutorialController : public Screen {
public:
    // Bought land for each faction, and nothing built yet.
    static Rpc::SettlementProto GenerateTutorialSettlementProto(int level);
    // What the town's screens do meanwhile.
    IntroTutorial::State& State() const { return *_state; }

    void OnCreate() override;
    void OnOpen() override { VisitTown(); }
    void OnReturn() override { Leave(); }
    void OnDestroy() override;

private:
    Task<> VisitTown();
    Task<> Leave();

    Slot<IntroTutorialBottomLockupController> _lockup{this, "lockup"};
    Inject<IntroTutorial> _tutorial;
    Inject<PlatformAPI::LocalizationManager> _texts;
    std::shared_ptr<IntroTutorial::State> _state;
};

}  // namespace Orvex
