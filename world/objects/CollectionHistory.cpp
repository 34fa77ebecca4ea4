/*
 * Remembers for five minutes where something was picked up, as Base64 around a JSON list in the
 * stored settings. Nothing is kept in memory: each call that needs the list reads it again, and
 * loading also drops what is too old. Pickups and map entities meet through KeyOf, which makes
 * text of a position, so both must give exactly the same coordinates.
 */
#include "world/objects/CollectionHistory.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Format.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/Epoch.h"
#include "runtime/text/Base64.h"

namespace Orvex {

using Utils::Epoch;

static constexpr char kKey[] = "SHRUB_HISTORY";
static constexpr size_t kMostItems = 100;
static constexpr int64_t kLifetime = 5 * Epoch::MINUTE;

static std::string KeyOf(const Coordinates::Point& point) {
    // The invariant culture gives the same text in any language, so stored keys still match after
    // a change of it.
    return Format(Culture::Invariant(), "{0},{1}", point.lat_degrees(), point.lon_degrees());
}
// Empty for kinds that aren't looked up.
static std::string KeyOf(const Rpc::Entity& entity) {
    return entity.has_scroll_object() || entity.has_card_object() || entity.has_resource_object()
               ? KeyOf(*PointOf(entity))
               : "";
}

auto CollectionHistory::LoadShrubHistoryItems() const -> Items {
    const std::string stored = _settings->GetString(kKey);
    Items items;
    if (stored.empty()) return items;
    try {
        const auto text = Corvane::FromBase64(stored);
        if (!text) throw std::runtime_error("not Base64");
        for (const auto& item : nlohmann::json::parse(*text))
            items.push_back({item.at("Key"), item.at("CollectedOnGmtEpoch")});
    } catch (const std::exception& failure) {
        // One bad entry discards the whole list, also those read before it. The stored text stays
        // until the next save.
        Log::Error(std::string("LoadShrubHistoryItems -- ") + failure.what());
        return {};
    }
    const int64_t now = Epoch::CurrentLong();
    const auto stale = [&](const auto& item) { return now - item.CollectedOnGmtEpoch >= kLifetime; };
    // Writes only if something was dropped, so that plain lookups don't save each time. An item of
    // exactly five minutes is already out.
    if (std::erase_if(items, stale)) SaveShrubCollectionHistory(items);
    return items;
}

void CollectionHistory::SaveShrubCollectionHistory(const Items& items) const {
    auto list = nlohmann::ordered_json::array();
    for (const auto& item : items)
        list.push_back({{"Key", item.Key}, {"CollectedOnGmtEpoch", item.CollectedOnGmtEpoch}});
    _settings->SetString(kKey, Corvane::ToBase64(list.dump()));
    _settings->Save();
}

void CollectionHistory::RecordShrubCollection(const Coordinates::Point& point) {
    Items items = LoadShrubHistoryItems();
    const std::string key = KeyOf(point);
    // A place that is already listed keeps its first time; picking up there again doesn't prolong
    // it.
    if (std::ranges::count(items, key, &ShrubHistoryItem::Key)) return;
    items.push_back({key, Epoch::Current()});
    // New items go to the end, so the first is the oldest. Each call adds one at most, so removing
    // one is enough.
    if (items.size() > kMostItems) items.erase(items.begin());
    SaveShrubCollectionHistory(items);
}

bool CollectionHistory::IsShrubCollectionInLocalHistory(const Rpc::Entity& entity) const {
    const std::string key = KeyOf(entity);
    return !key.empty() && std::ranges::count(LoadShrubHistoryItems(), key, &ShrubHistoryItem::Key);
}

void CollectionHistory::ExpireShrubGmoFromLocalHistory(const Rpc::Entity& entity) {
    if (!entity.has_scroll_object()) return;
    Items items = LoadShrubHistoryItems();
    const std::string key = KeyOf(entity);
    if (std::erase_if(items, [&](const auto& item) { return item.Key == key; }))
        SaveShrubCollectionHistory(items);
}

}  // namespace Orvex
