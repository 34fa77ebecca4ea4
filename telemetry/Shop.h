#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "engine/text/EnumNames.h"
#include "telemetry/ITelemetryRecorder.h"
#include "telemetry/Ulid.h"

namespace Corvane::Platform::Analytics::Telemetry {

NAMED_ENUM(AccessType, int32_t, UNSPECIFIED, PASSIVE, ACTIVE)

// What an item costs, in currencies of the game or in money.
struct PurchaseDetails {
    struct InGame {
        std::string Type;
        int64_t Price = 0;
        int64_t RemainingBalance = 0;
    };
    std::vector<InGame> InGamePrice = {};
    std::string FiatCurrency = {};
    int64_t FiatPrice = 0;  // millionths
    std::string FiatFormattedPrice = {};
};

// Tells how players move through the store: which pages and items they look at, for how long, and how that
// ends. All of it is part of one visit, from the first page that opens until that one closes.
class Shop : public Service {
public:
    void ShopPageEnter(const std::string& storePage, AccessType accessType);
    void ShopPageQuit(const std::string& storePage);
    // A SKU is sold for money.
    void ItemPageEnter(const std::string& itemId, bool isSku, std::optional<PurchaseDetails> purchaseDetails,
                       AccessType accessType);
    // Without details they are those of the enter.
    void ItemPageQuit(const std::string& itemId, bool isSku,
                      std::optional<PurchaseDetails> purchaseDetails = {});
    void ItemPageConfirm(const std::string& itemId, bool isSku,
                         std::optional<PurchaseDetails> purchaseDetails = {});

private:
    struct Visit {
        std::string id, name;
        int64_t firstPair;
    };
    struct Session {
        std::shared_ptr<const Visit> visit;
        AccessType accessType;
        double start;  // real time
        int64_t pairId;
        std::string name;
        std::optional<PurchaseDetails> details = {};
    };
    struct Item {
        bool isSku;
        const std::optional<PurchaseDetails>& details;
    };

    Session Begin(const std::string& name, AccessType accessType);
    void ItemPageExit(const char* clickId, const std::string& itemId, bool isSku,
                      const std::optional<PurchaseDetails>& purchaseDetails);
    void End(const std::string& clickId, const Session& session, std::optional<Item> item = {});
    void Record(const std::string& clickId, const Session& session, double elapsed, std::optional<Item> item);

    Inject<ITelemetryRecorder> _recorder{Need::Optional};
    UlidSource _ids;
    int64_t _pairCount = 0;
    std::shared_ptr<const Visit> _visit;
    std::map<std::string, Session> _pageSessions, _itemSessions;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
