/*
 * Turns a ServerErrorSignal into a dialog. The factory waits for the game master's settings before
 * it subscribes, and hands the signal to the dialog as its settings, so that the DoneCallback
 * reports the closing back. Until then _loading is true and further errors are dropped.
 */
#include "app/startup/ServerErrorUi.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Log.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/AndroidBackButton.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void ServerErrorUi::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(102); }  // over any question

void ServerErrorUi::OnCreate() {
    const BasePlatformApiResponse& failed = _settings->Response;
    if (!failed.Label().empty()) _txtErrorCode->SetText(failed.GetErrorCode());
    if (failed.ResultName() == "NO_SEASON_FOUND")
        _txtErrorMessage->SetTextKey("The season is over. The next one is about to begin.");
    // Comes last, so that the sender's own message wins over the season text.
    if (!_settings->MessageOverride.empty()) _txtErrorMessage->SetTextKey(_settings->MessageOverride);
    _okButton->Clicked.Add(*this, &ServerErrorUi::OnOkClicked);
    _okButton->Host().Add<AndroidBackButton>();
}

void ServerErrorUi::OnOkClicked() {
    if (_inventory) _inventory->RequestInventoryAndPoiCollection();
    // The callback is taken out before it runs, so a second click can't run it again.
    if (auto done = std::exchange(_settings->DoneCallback, nullptr)) done();
    Host().Destroy();
}

Task<> ServerErrorUi::Factory::Initialize() {
    while (!_gameMaster->IsInitialized()) co_await RealSeconds(0.3);
    // Read once: with the flag off, the factory never subscribes.
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::GLOBAL_RPC_ERROR_MESSAGE))
        On<ServerErrorSignal>([this](const ServerErrorSignal& signal) { OnServerError(signal); });
}

Task<> ServerErrorUi::Factory::OnServerError(ServerErrorSignal signal) {
    if (_screens->CurrentScreenId() == "Login") co_return;  // which says itself what went wrong
    if (std::exchange(_loading, true)) co_return;
    // Wraps the sender's callback, which runs first; then the next error may open a dialog.
    signal.DoneCallback = [this, sendersOwn = std::move(signal.DoneCallback)] {
        if (sendersOwn) Log::Guard("the end of the server error dialog", sendersOwn);
        _loading = false;
    };
    try {
        const Ref<ServerErrorUi> dialog = co_await CreateAsync(std::move(signal));
        // Without a dialog nobody would run the DoneCallback that clears the flag.
        if (!dialog) _loading = false;
    } catch (...) {
        _loading = false;  // the next error gets its dialog
        Log::CaughtFailure("the server error dialog");
    }
}

}  // namespace Orvex
