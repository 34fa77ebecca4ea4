#include "app/startup/TitleSceneController.h"

#include "app/screens/ScreenSignals.h"
#include "engine/device/Device.h"

namespace Orvex {

void TitleSceneController::OnCreate() {
    ProcessAppStart();
    _logo->SetAlpha(0);
}

void TitleSceneController::ProcessAppStart() {
    auto& device = Scope().Get<Device>();
    device.SetStaysAwake(true);
    if (!device.HasPermission(Device::kFineLocation)) device.RequestPermission(Device::kFineLocation);
}

Task<> TitleSceneController::SpawnLogin() {
    co_await Fade(*_logo, 1, 0.5f).SetEase(Ease::OutCirc);
    co_await Seconds(0.5);
    Fire(OpenScreenSignal{"Login"});
    co_await Seconds(0.4);  // until the login has faded in, with the same name in the same place
    Host().Destroy();
}

}  // namespace Orvex
