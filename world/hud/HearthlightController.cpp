/*
 * Opens the social web view once the player has accepted the current chat guidelines. Open checks
 * availability, puts a loading cover over the screens and compares versions; on a match it opens
 * the page at once. Otherwise it asks and ends, and OnStatus opens the page later if the player
 * agrees. The route waits in _initialRoute meanwhile, since the answer comes by a signal that
 * doesn't carry it.
 */
#include "world/hud/HearthlightController.h"

#include "app/startup/LoadingGraphic.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/telemetry/OrvexClientTelemetry.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/SafetyApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

void HearthlightController::OnCreate() { On(&HearthlightController::OnStatus); }

bool HearthlightController::IsAvailable() const {
    return _webView && _gameMaster->IsFeatureEnabled(FeatureFlags::HEARTHLIGHT) &&
           _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_CHAT);
}

Task<> HearthlightController::Open(std::string initialRoute) {
    if (_lockOpen || !IsAvailable()) co_return;
    _lockOpen = true;
    // A single leading slash makes a path: "/rooms/7" stays, while "rooms/7" and "//rooms/7" are
    // dropped. In a URL two leading slashes would name a host instead.
    const bool isPath = initialRoute.starts_with("/") && !initialRoute.starts_with("//");
    _initialRoute = isPath ? std::move(initialRoute) : "";
    constexpr int kAboveScreens = 100;
    Node& cover = _scene->AddChild("HearthlightLoading");
    cover.Add<Canvas>().SetOrder(kAboveScreens);
    GenericLoadingScreen::Create(cover, true);
    const bool isAccepted = co_await CheckChatGuidelinesState();
    if (isAccepted) OpenHearthlight();
    cover.Destroy();
    _lockOpen = false;
}

// Without an answer from the server the player is asked.
Task<bool> HearthlightController::CheckChatGuidelinesState() {
    const auto reply = co_await _safety->GetOrUpdateTermsOfService();
    const std::string accepted = reply.Success() ? reply->chat_terms_of_service_version() : "";
    if (accepted == _gameMaster->ChatGuidelinesVersion() && !accepted.empty()) co_return true;
    // Set before Ask, so that an answer given at once still finds it. Without a prompt nobody is
    // asked and it is false.
    _isAsking = bool(_guidelines);
    if (_guidelines) _guidelines->Ask(!accepted.empty());
    co_return false;
}

// Others ask for the guidelines too: only who wanted to come here is led on.
void HearthlightController::OnStatus(const MimeoActionStatusSignal& signal) {
    if (signal.Type != StatusType::ChatTerms) return;
    // The flag is cleared on a refusal too, or a later consent given elsewhere would open the
    // page.
    if (std::exchange(_isAsking, false) && signal.Success) OpenHearthlight();
}

void HearthlightController::OpenHearthlight() {
    _webView->OpenSocialWebview(
        [this] {
            Log::Info("Hearthlight: Opened");
            if (_telemetry) _telemetry->RecordLevel<Ledgerline::Proto::HearthlightEnteredTelemetryProto>();
        },
        [] { Log::Info("Hearthlight: Closed"); }, _initialRoute);
}

}  // namespace Orvex
