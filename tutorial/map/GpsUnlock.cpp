/*
 * Asks for the player's location and, once the service runs, completes its step, closes the
 * workshop and lets the avatar float down. The continue button starts FindPlayer, which waits for
 * an answer and passes the status on. If that is anything but running, the hint about the settings
 * appears, and the next return to the app searches again.
 */
#include "app/screens/Screen.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "guide/QuestChainController.h"
#include "guide/Speaker.h"
#include "settlement/SettlementSignals.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "world/camera/PlayerAvatarMovementController.h"

namespace Orvex {

using namespace MainTutorialSteps;

// The workshop has taught all it can. Whoever agrees to be found floats down to where they are.
class GpsUnlock : public Screen {
public:
    void OnCreate() override {
        OnTap(_continueButton, &GpsUnlock::FindPlayer);
        OnTap(_settingsButton, [this] { _device->OpenAppSettings(); });
        _checkSettings->Hide();
    }
    void OnOpen() override { _chain->StartTutorialStep(GPS_UNLOCK); }
    void OnReturn() override {}
    // Empty on purpose of the override: the back key does nothing on this screen.
    void OnBackKey() override {}
    // Perhaps the player has been to the settings.
    void OnFocus(bool focused) override {
        // The exchange clears the flag, so one failed search leads to one new search, however
        // often the focus changes.
        if (focused && std::exchange(_waitForFocus, false)) _search = FindPlayer();
    }

private:
    Task<> FindPlayer() {
        constexpr float kLongest = 20;
        _device->RequestPermission(Device::kFineLocation);
        _device->location.Start();
        // Keeps a second tap from starting another search during the wait.
        _continueButton->SetInteractable(false);
        const double end = Loop().clock.realTime + kLongest;
        // Ends when the service has made up its mind or 20 seconds have passed. After a timeout
        // the status is still Initializing, which is then treated like a refusal.
        co_await Until([&] {
            return _device->location.status != LocationServiceStatus::Initializing ||
                   Loop().clock.realTime > end;
        });
        _continueButton->SetInteractable(true);
        OnLocationServiceComplete(_device->location.status);
    }

    void OnLocationServiceComplete(LocationServiceStatus status) {
        Log::Info("We've got some kind of location response: " + std::to_string(int(status)));
        if (status == LocationServiceStatus::Running) return Done();
        _checkSettings->Show();
        _waitForFocus = true;
    }

    void Done() {
        _chain->CompleteTutorialStep(GPS_UNLOCK);
        Fire(CloseScreenSignal{kWorkshop});
        _player->Parachute();
    }

    Slot<Speaker> _speaker{this, "speaker"};
    Slot<Element> _checkSettings{this, "checkSettings"};
    Slot<Button> _continueButton{this, "continueButton"}, _settingsButton{this, "settingsButton"};
    Inject<Device> _device;
    Inject<PlayerAvatarMovementController> _player;
    Inject<QuestChainController> _chain;
    Task<> _search;
    bool _waitForFocus = false;
};

// Built as the program starts, which ties the screen's name to this class.
static const ShownBy<GpsUnlock> kRow{kGpsUnlock, {.isBusy = true}};

}  // namespace Orvex
