/*
 * Gives place sheets their shared frame: a busy state, a fading status line, a price with a hint,
 * and a single way out. Inventory and currency signals lead to Update, which calls the derived
 * Refresh unless the panel is busy or leaving.
 */
#include "world/objects/panels/PoiPanel.h"

#include "app/localization/LocalizationManager.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

void PoiPanel::OnCreate() {
    _busy->Hide();
    _status->Hide();
    _hint->Hide();
    OnTap(_closeButton, [this] { OnBackKey(); });
    On<InventoryApiUpdatedSignal>(&PoiPanel::Update);
    On<PlatformApiCurrencySignal>(&PoiPanel::Update);
}

void PoiPanel::Update() {
    // A signal that comes while busy is dropped, not queued; ShowFailure therefore calls Update
    // itself once it has cleared the busy state.
    if (!_isBusy && !_isLeaving) Refresh();
}

void PoiPanel::SetBusy(bool busy) {
    _isBusy = busy;
    _busy->Show(busy);
    _actions->SetInteractable(!busy);
    _actions->SetAlpha(busy ? 0.5f : 1);
}

void PoiPanel::ShowFailure(std::string_view result) {
    const bool isPoor = result.starts_with("NOT_ENOUGH");
    ShowStatus(isPoor ? "Not enough totem tokens" : "An error occurred");
    SetBusy(false);
    Update();
}

void PoiPanel::ShowStatus(std::string key) {
    _status->SetTextKey(std::move(key));
    _status->Show();
    _status->SetAlpha(1);
    // Otherwise the fade of an earlier message would hide the new one too soon. Each message is
    // gone after 2.5 + 0.5 = 3 seconds.
    _statusFade.Kill();
    _statusFade = Fade(*_status, 0, 0.5f).SetDelay(2.5f).OnComplete([this] { _status->Hide(); });
}

void PoiPanel::ShowCost(int tokens, bool hasEnough, const char* tooFew) {
    _cost->Show(tokens > 0 && hasEnough);
    _cost->SetText("-" + std::to_string(tokens));
    _hint->Show(!hasEnough);
    if (!hasEnough) _hint->SetText(Scope().Get<PlatformAPI::LocalizationManager>().Format(tooFew, tokens));
}

void PoiPanel::ShowPlace(const Rpc::StaticMapEntity& place) {
    _banner->Initialize(place);
    _banner->Show();
}

void PoiPanel::Leave() {
    // A second call, such as the back key after a button, must not go back twice.
    if (std::exchange(_isLeaving, true)) return;
    _actions->SetInteractable(false);
    _banner->Hide();
    GoBack();
    Scope().Get<TapLimiter>().DelayNextTap(_restSeconds);
}

}  // namespace Orvex
