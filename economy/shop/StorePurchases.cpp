/*
 * Sends purchases to the server and tells the rest of the game how they go. Buy fires Purchasing,
 * lets Send choose the request that fits the item's type, and ends with either Success or Fail.
 * After a success it also plays a sound and, through SnoozeQuestNotification, notes the time if a
 * quest reminder names the item. Refusal turns a failed reply into text for the player.
 */
#include "economy/shop/StorePurchases.h"

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationManager.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Culture.h"
#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/media/SoundManager.h"
#include "runtime/text/Base64.h"
#include "services/inventory/Deals.h"
#include "services/inventory/PurchaseApi.h"

namespace Orvex {

using Npc::StoreItemProto;

// Item and npcId are taken by value because the coroutine outlives the call: callers pass items
// out of the store's list, which may be replaced while the reply is awaited.
Task<BasePlatformApiResponse> StorePurchases::Buy(StoreItemProto item, std::string npcId) {
    Fire(ItemPurchasedSignal{ItemPurchasedSignal::Purchasing, item.id()});
    const BasePlatformApiResponse reply = co_await Send(item, npcId);
    if (reply.Success()) {
        _sound->PlaySfx("gn_inventory_store_purchase_sale");
        SnoozeQuestNotification(item.id());
    }
    Fire(ItemPurchasedSignal{reply.Success() ? ItemPurchasedSignal::Success : ItemPurchasedSignal::Fail,
                             item.id()});
    co_return reply;
}

Task<BasePlatformApiResponse> StorePurchases::BuyGeneralItem(const std::string& itemId) {
    // Id and type are enough, as Send reads nothing else of a general item.
    StoreItemProto item;
    item.set_id(itemId);
    item.set_type(StoreItemProto::GENERAL);
    return Buy(std::move(item), "");
}

Task<BasePlatformApiResponse> StorePurchases::Send(const StoreItemProto& item, const std::string& npcId) {
    switch (item.type()) {
        case StoreItemProto::GENERAL:
            // The lambda refers to this coroutine's parameters, so the deal has to be awaited
            // here; returning its task unawaited could leave it with dangling references.
            co_return co_await _deals->Make([&] { return _store->PurchaseGeneralStoreItem(item.id()); });
        case StoreItemProto::RESOURCE_SPACE:
        case StoreItemProto::CARD_SPACE:
        case StoreItemProto::QUEST_SPACE:
        case StoreItemProto::BADGE_SPACE:
        case StoreItemProto::MINIGAME_CARD_SPACE:
        case StoreItemProto::TRADEBOX_SPACE:
            co_return co_await _deals->Make([&] { return _store->PurchaseInventorySpace(item.id()); });
        case StoreItemProto::CLEAR_PPP_TILES:
            co_return co_await _deals->Make([&] { return _store->PurchaseClearPrgTiles(item.id()); });
        default:
            const std::string seller = npcId.empty() ? ToLower(_texts->Text("Unknown")) : npcId;
            co_return co_await _deals->Make([&] { return _store->PurchaseStoreItem(seller, item.id()); });
    }
}

std::string StorePurchases::Refusal(const BasePlatformApiResponse& reply) const {
    const auto text = [this](const char* line) { return _texts->Text(line); };
    const std::string result(reply.ResultName());
    // Any result with this ending means a full inventory, whichever kind of room it names.
    if (result.ends_with("MAXED")) return text("You already have the most you can carry of this.");
    const std::string failure = text("The purchase did not work.") + " " + text("Result") + ": ";
    // A result of zero is taken to mean that no answer came, so the text below speaks of a
    // timeout.
    if (reply.Result()) return failure + result;
    return failure + "TIMEOUT\n" + text("Reason") + ": " + text("The shop did not answer.") + "\n" +
           text("Nothing was taken from you. Please try again.");
}

static bool Names(const std::string& notification, const std::string& itemId) {
    const auto bytes = Corvane::FromBase64(notification);
    // With false as the last argument, broken text gives a discarded value instead of an
    // exception. That is no object either, and value() below would throw on anything but an
    // object.
    const auto json = nlohmann::json::parse(bytes.value_or(""), nullptr, false);
    if (!json.is_object()) return false;
    const auto contains = [&](const nlohmann::json& text) {
        // The id may stand anywhere within a longer text. Entries that aren't strings never match.
        return text.is_string() && text.get_ref<const std::string&>().find(itemId) != std::string::npos;
    };
    const auto monitors = json.value("Monitor_Ids", nlohmann::json::array());
    return contains(json.value("Shop_Item_Id", nlohmann::json())) || std::ranges::any_of(monitors, contains);
}

void StorePurchases::SnoozeQuestNotification(const std::string& itemId) {
    static constexpr const char* kSnoozed = "SnoozeNotificationQuestOverride";
    // A stamp of this second or later is left as it is, which also saves decoding the
    // notifications.
    if (_settings->GetInt(kSnoozed) >= Utils::Epoch::Current()) return;
    const auto notifications = _gameMaster->QuestNotificationOverrides();
    // The time is stored only if some notification names the item; other purchases leave the
    // reminders alone.
    if (std::ranges::any_of(notifications, [&](const auto& entry) { return Names(entry, itemId); }))
        _settings->SetInt(kSnoozed, Utils::Epoch::Current());
}

}  // namespace Orvex
