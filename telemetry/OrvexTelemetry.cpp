/*
 * Records the start of the game once and passes store pages and gold items on to Shop, which keeps
 * their sessions. Both injected services are optional; without them the calls come to nothing.
 */
#include "telemetry/OrvexTelemetry.h"

#include "engine/text/Culture.h"
#include "rpc/RpcSignals.h"
#include "telemetry/Events.h"

namespace Orvex {

using Corvane::Platform::Analytics::Telemetry::AccessType;
using Corvane::Platform::Analytics::Telemetry::PurchaseDetails;

void OrvexTelemetry::OnCreate() {
    // Not at the start itself: nobody has agreed to anything by then.
    On<MimeoAuthReadySignal>([this] {
        // The recorder is tested first, so a signal without one doesn't use up the single start.
        if (!_recorder || std::exchange(_hasStarted, true)) return;
        _recorder->RecordMetric(1, true);
        Record<ClientTelemetryStartup>([](auto&) {});
    });
}

void OrvexTelemetry::RecordShopEvent(bool isOpening, const std::string& screenId) {
    if (!_shop) return;
    // Shop matches a quit to its enter by this text, so both must build it alike: an empty id
    // gives IAPSHOP each time.
    const std::string page = ToUpper(screenId.empty() ? "IapShop" : screenId);
    isOpening ? _shop->ShopPageEnter(page, AccessType::ACTIVE) : _shop->ShopPageQuit(page);
}

void OrvexTelemetry::RecordShopItemEvent(const std::string& itemId, int32_t goldPrice,
                                         ShopItemEventType eventType, int32_t remainingGoldBalance) {
    if (!_shop) return;
    const PurchaseDetails details{{{.Price = goldPrice, .RemainingBalance = remainingGoldBalance}}};
    if (eventType == ShopItemEventType::Enter)
        _shop->ItemPageEnter(itemId, false, details, AccessType::ACTIVE);
    if (eventType == ShopItemEventType::Quit) _shop->ItemPageQuit(itemId, false, details);
    if (eventType == ShopItemEventType::Confirm) _shop->ItemPageConfirm(itemId, false, details);
}

}  // namespace Orvex
