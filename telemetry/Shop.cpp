/*
 * Pairs each enter of a store page or item with its later exit and records both as clicks, the
 * exit with the time in between. Begin numbers the pair and ties it to the current visit, opening
 * one if there is none; End closes the visit when the pair that opened it ends. Sessions wait in
 * two maps, by page name and by item id, so an exit needs an enter under the same key, or it is
 * only logged. Without a recorder the bookkeeping still runs.
 */
#include "telemetry/Shop.h"

#include "engine/core/FrameLoop.h"
#include "engine/text/DateTime.h"
#include "protocol/telemetry/CommonTelemetryShop.pb.h"
#include "telemetry/Channels.h"

namespace Corvane::Platform::Analytics::Telemetry {

// The count goes up before the visit is made, so the opening pair and the visit's firstPair share
// a number. If page A opens as pair 1 and item B follows as pair 2, both hold the visit with
// firstPair 1, and only the end of A closes it.
Shop::Session Shop::Begin(const std::string& name, AccessType accessType) {
    ++_pairCount;
    if (!_visit) {
        const auto now = std::chrono::duration_cast<std::chrono::milliseconds>(DateTime::UtcNow().Reading);
        _visit = std::make_shared<Visit>(Visit{_ids.Next(now.count()), name, _pairCount});
    }
    return {_visit, accessType, Loop().clock.realTime, _pairCount, name};
}

void Shop::ShopPageEnter(const std::string& storePage, AccessType accessType) {
    if (_pageSessions.contains(storePage))
        Log::WarnToChannel(LogOptions::CommonTelemetry,
                           "Existing store page found for {0}.The previous page will be overridden.",
                           storePage);
    // Begin makes a fresh session even for a page that is already open, so the quit to come
    // measures from the latest enter.
    const Session& session = _pageSessions[storePage] = Begin(storePage, accessType);
    Record("CLICK_" + storePage + "_PAGE", session, 0, {});
}

void Shop::ShopPageQuit(const std::string& storePage) {
    // Extracting takes the page out of the map but keeps its session alive until End has returned;
    // a second quit finds nothing and is logged.
    const auto session = _pageSessions.extract(storePage);
    if (session) return End("QUIT_" + storePage + "_PAGE", session.mapped());
    Log::ErrorToChannel(LogOptions::CommonTelemetry,
                        "ShopPageQuit does not contain a corresponding enter event: {0}", storePage);
}

void Shop::ItemPageEnter(const std::string& itemId, bool isSku,
                         std::optional<PurchaseDetails> purchaseDetails, AccessType accessType) {
    // The details are stored with the session because an exit may come without any of its own.
    Session& session = _itemSessions[itemId] = Begin(itemId, accessType);
    session.details = std::move(purchaseDetails);
    Record("CLICK_ITEM", session, 0, Item{isSku, session.details});
}

void Shop::ItemPageQuit(const std::string& itemId, bool isSku,
                        std::optional<PurchaseDetails> purchaseDetails) {
    ItemPageExit("QUIT_ITEM", itemId, isSku, purchaseDetails);
}

void Shop::ItemPageConfirm(const std::string& itemId, bool isSku,
                           std::optional<PurchaseDetails> purchaseDetails) {
    ItemPageExit("CONFIRM_ITEM", itemId, isSku, purchaseDetails);
}

// The item stays known: after a confirmation it is quit as well.
void Shop::ItemPageExit(const char* clickId, const std::string& itemId, bool isSku,
                        const std::optional<PurchaseDetails>& purchaseDetails) {
    const auto session = _itemSessions.find(itemId);
    // Item only refers to the details. Both choices here are existing objects that outlive the
    // call to End, so nothing is copied and the reference holds.
    if (session != _itemSessions.end())
        return End(clickId, session->second,
                   Item{isSku, purchaseDetails ? purchaseDetails : session->second.details});
    Log::ErrorToChannel(LogOptions::CommonTelemetry,
                        "ItemPageExit does not contain a corresponding click event for the item: {0}",
                        itemId);
}

void Shop::End(const std::string& clickId, const Session& session, std::optional<Item> item) {
    if (_visit != session.visit)
        Log::WarnToChannel(
            LogOptions::CommonTelemetry,
            "Main session id does not match this sub-session's id. SubSession Id: {2} Root Session Id: {0} "
            "Stored Session Id: {1}. Did you forget to close this session before?",
            _visit ? _visit->id : "[NONE]", session.visit->id, session.pairId);
    // Only the opening pair ends the visit. Sessions share ownership of it, so Record can still
    // read its id and name after this, and so can an item that is exited later.
    if (_visit && _visit->firstPair == session.pairId) _visit = nullptr;
    Record(clickId, session, Loop().clock.realTime - session.start, item);
}

void Shop::Record(const std::string& clickId, const Session& session, double elapsed,
                  std::optional<Item> item) {
    if (!_recorder) return;
    CommonTelemetryShopClick click;
    click.set_shopping_page_click_id(clickId);
    // From seconds to whole milliseconds, rounded: 2.3456 becomes 2346. An enter passes 0.
    click.set_time_elapsed_since_enter_page(std::llround(elapsed * 1000));
    click.set_access_type(CommonTelemetryShopClick::AccessType(session.accessType));
    click.set_root_store_page_session_id(session.visit->id);
    click.set_root_store_page_name(session.visit->name);
    click.set_pair_id(session.pairId);
    click.set_store_page_name(session.name);
    if (item) {
        click.set_consolidated_item_id(session.name);
        // The session's name is the item id here, and it goes into just one of the two fields,
        // besides the consolidated one.
        item->isSku ? click.set_sku_id(session.name) : click.set_item_id(session.name);
    }
    if (item && item->details) {
        const PurchaseDetails& details = *item->details;
        click.set_currency(details.FiatCurrency);
        click.set_fiat_price(details.FiatPrice);
        click.set_fiat_formatted_price(details.FiatFormattedPrice);
        // The price is in millionths, so 990000 is 0.99 and not free, while 0 is.
        click.set_is_item_free_fiat(details.FiatPrice < 1);
        // True as well when there is no in-game price at all, since none_of holds for an empty
        // list.
        click.set_is_item_free_ingame(
            std::ranges::none_of(details.InGamePrice, [](const auto& price) { return price.Price > 0; }));
        for (const auto& price : details.InGamePrice) {
            auto& entry = *click.add_in_game_purchase_details();
            entry.set_ingame_type(price.Type);
            entry.set_ingame_price(price.Price);
            entry.set_remaining_ingame_balance(price.RemainingBalance);
        }
    }
    _recorder->RecordEvent(click);
}

}  // namespace Corvane::Platform::Analytics::Telemetry
