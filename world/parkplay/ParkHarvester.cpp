/*
 * Turns walked-over tiles into requests for payment and frees the tiles again after a cooldown.
 * AddToPopped marks and queues a tile; every few seconds Harvest moves the queue to _unpaid, and
 * AskForPay sends that list until a reply comes. Cooldown runs on its own timer and forgets tiles
 * whose group has waited long enough. The base class holds this state, while the subclasses supply
 * amounts, cooldown and the call to the server. Each brings back its earlier record before it
 * calls Begin, which starts the timers.
 */
#include "world/parkplay/ParkHarvester.h"

#include <nlohmann/json.hpp>

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/math/H3.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/safety/Governor.h"

namespace Orvex {

using Utils::Epoch;

// --- What both have in common

void ParkHarvester::Begin(int cooldownCheckSeconds) {
    constexpr int kHarvestSeconds = 5;
    Every(kHarvestSeconds, &ParkHarvester::Harvest);
    Every(cooldownCheckSeconds, &ParkHarvester::Cooldown);
}
void ParkHarvester::OnDestroy() { Harvest(); }

Task<> ParkHarvester::Every(int seconds, void (ParkHarvester::*action)()) {
    for (;;) {
        co_await Seconds(seconds);
        (this->*action)();
    }
}

// AskForPay doesn't use this: it sums the plain AmountPerTile, without boosts or XP.
Inventory::RewardsProto ParkHarvester::RewardsOfTile(Resource::ResourceType resource) const {
    int amount = AmountPerTile(), xp = XpPerTile();
    if (_inventoryManager->IsBoostActive(Modifier::PARK_HARVEST))
        amount = BoostedParkAmount(amount, _gmt->ModifierSettings());
    if (_inventoryManager->IsBoostActive(Modifier::DOUBLE_XP)) xp *= 2;
    Inventory::RewardsProto rewards;
    AddAmount(*rewards.mutable_currencies(), resource, amount);
    rewards.set_xp(xp);
    return rewards;
}

void ParkHarvester::AddToPopped(const std::string& tile, const std::string& region,
                                Resource::ResourceType resource) {
    // A tile that is still popped is left alone, so it can't be queued twice in one cooldown.
    if (!_popped.emplace(tile, resource).second) return;
    _queue.push_back({tile, region, resource});
    // An existing time is kept, so later tiles don't prolong the wait: with one at 100 and one at
    // 160, the group counts from 100.
    _timestamps.emplace(GroupOf(tile), Epoch::CurrentLong());
}

// Marks a tile without queueing it, so it isn't sent for payment again.
void ParkHarvester::Restore(const std::string& tile, int resource, int64_t since) {
    _popped[tile] = resource;
    _timestamps[GroupOf(tile)] = since;
}

// Tiles dropped here stay popped until their cooldown is over. Older entries in _unpaid are spared
// by that check, and an empty queue makes this simply the next try for them.
void ParkHarvester::Harvest() {
    const std::vector<Tile> tiles = std::exchange(_queue, {});
    if (!tiles.empty() && (_inventoryManager->ResourceCardsFull() || _governor->Overspeed1()))
        Log::Warning("what was on " + std::to_string(tiles.size()) + " tiles is lost: too fast, or no room");
    else
        _unpaid.insert(_unpaid.end(), tiles.begin(), tiles.end());
    // One request at a time, or the same tiles would be sent twice and erased by an outdated
    // count.
    if (!_unpaid.empty() && !_asking.Running()) _asking = AskForPay();
    if (!tiles.empty()) Save();  // the game may end without a word
}

Task<> ParkHarvester::AskForPay() {
    // Harvest may append while the reply is awaited, always at the end. If 3 tiles were sent and 2
    // joined meanwhile, the first 3 are erased and the 2 wait for the next round.
    const auto count = std::ptrdiff_t(_unpaid.size());
    Inventory::RewardsProto rewards;
    for (const Tile& tile : _unpaid) AddAmount(*rewards.mutable_currencies(), tile.resource, AmountPerTile());
    if (!co_await Grant(_unpaid, std::move(rewards))) co_return;
    _unpaid.erase(_unpaid.begin(), _unpaid.begin() + count);
    Save();
}

void ParkHarvester::Cooldown() {
    // The cooldown must be exceeded: at 300, a group is still held after 300 seconds and free
    // after 301.
    const auto isOver = [&](int64_t since) { return Epoch::SecondsElapsed(since) > CooldownSeconds(); };
    std::erase_if(_popped, [&](const auto& tile) {
        // A tile whose group has no time is freed too, or it would stay popped for good.
        const auto group = _timestamps.find(GroupOf(tile.first));
        return group == _timestamps.end() || isOver(group->second);
    });
    std::erase_if(_timestamps, [&](const auto& group) { return isOver(group.second); });
}

// --- Parks

static constexpr char kPopped[] = "poppedParkPlayTiles", kTimestamps[] = "harvestTimestamps";
static const std::string kUnpaid = std::string(StoredSettings::kKept) + "unpaidParkPlayTiles";

// Leaves the target as it was when nothing is stored or the text is broken, because it is assigned
// only after parsing and conversion have succeeded.
template <class Map>
static void Load(const StoredSettings& settings, const std::string& key, Map& map) {
    const std::string stored = settings.GetString(key);
    if (stored.empty()) return;
    try {
        map = nlohmann::json::parse(stored).template get<Map>();
    } catch (const std::exception& failure) {
        Log::Error(key + " can't be read: " + failure.what());
    }
}

void ParkPlayHarvester::OnCreate() {
    // Needed first, since every key ends with the player's id.
    _player = _playerApi->Player().player_id();
    Load(*_settings, kPopped + _player, _popped);
    Load(*_settings, kTimestamps + _player, _timestamps);
    std::vector<std::tuple<std::string, std::string, int>> unpaid;
    Load(*_settings, kUnpaid + _player, unpaid);
    for (auto& [id, region, resource] : unpaid)
        _unpaid.push_back({std::move(id), std::move(region), Resource::ResourceType(resource)});
    // Frees what ran out while the game was closed; the timer's first check comes only after 60
    // seconds.
    Cooldown();
    Begin();
}

void ParkPlayHarvester::OnDestroy() {
    ParkHarvester::OnDestroy();
    // The base saves only if tiles were queued; this also records what Cooldown has removed.
    Save();
}

void ParkPlayHarvester::Save() {
    _settings->SetString(kPopped + _player, nlohmann::json(_popped).dump());
    _settings->SetString(kTimestamps + _player, nlohmann::json(_timestamps).dump());
    std::vector<std::tuple<std::string, std::string, int>> unpaid;
    for (const Tile& tile : _unpaid) unpaid.emplace_back(tile.id, tile.region, tile.resource);
    // Without the delete, tiles already paid for would be loaded and sent again.
    unpaid.empty() ? _settings->DeleteKey(kUnpaid + _player)
                   : _settings->SetString(kUnpaid + _player, nlohmann::json(unpaid).dump());
    _settings->Save();
}

// Tiles that are queued or unpaid stay so.
void ParkPlayHarvester::ResetHarvestData() {
    _popped.clear();
    _timestamps.clear();
    for (const char* key : {kPopped, kTimestamps}) _settings->DeleteKey(key + _player);
    _settings->Save();
}

int ParkPlayHarvester::AmountPerTile() const {
    return int(_gmt->ParkProperties().resource_amount_per_tile());
}
int ParkPlayHarvester::XpPerTile() const { return int(_gmt->ParkProperties().xp_per_tile()); }
int ParkPlayHarvester::CooldownSeconds() const { return int(_gmt->ParkProperties().tile_cooldown()); }

std::string ParkPlayHarvester::GroupOf(const std::string& tile) const {
    constexpr int kGroupResolution = 10;
    // Ids are H3 indexes in decimal. Cells under one parent share a key: for a hexagon, 7 cells of
    // resolution 11 or 49 of resolution 12.
    return std::to_string(h3ToParent(std::strtoull(tile.c_str(), nullptr, 10), kGroupResolution));
}

// Entry i of both lists belongs to the same tile.
Task<bool> ParkPlayHarvester::Grant(std::vector<Tile> tiles, Inventory::RewardsProto rewards) {
    std::vector<std::string> regions;
    std::vector<int64_t> ids;
    for (const Tile& tile : tiles) {
        regions.push_back(tile.region);
        ids.push_back(int64_t(std::strtoull(tile.id.c_str(), nullptr, 10)));
    }
    const auto reply = _harvestApi->GrantParkRewards(regions, ids, rewards);
    co_await _deals->Follow(reply);
    co_return !reply.IsLost();
}

// --- Gardens

void PersonalParkPlayHarvester::OnCreate() {
    On<InventoryApiUpdatedSignal>(&PersonalParkPlayHarvester::OnInventoryUpdated);
    if (_inventory->HasInventory()) OnInventoryUpdated();
}

void PersonalParkPlayHarvester::OnInventoryUpdated() {
    const auto& held = _inventory->Held().Get<Inventory::PersonalParkPlayTileContainerProto>();
    for (const auto& [id, tile] : held.tiles()) {
        const auto redeemed = int64_t(tile.last_redeem_time());
        // Only the first run marks tiles. Later ones just move a known time forward: 995 here and
        // 1000 in the inventory give 1000.
        if (!_isInitialized && Epoch::SecondsElapsed(redeemed) <= CooldownSeconds())
            Restore(id, tile.type(), redeemed);
        else if (const auto known = _timestamps.find(id); known != _timestamps.end())
            known->second = std::max(known->second, redeemed);
    }
    // Begin runs once, however often the inventory changes. A cooldown of 20 is checked every 20
    // seconds, 300 every 60, and 0 every second.
    if (!std::exchange(_isInitialized, true)) Begin(std::clamp(CooldownSeconds(), 1, kLongestPause));
}

int PersonalParkPlayHarvester::AmountPerTile() const {
    return int(_gmt->ParkProperties().personal_resource_amount_per_tile());
}
int PersonalParkPlayHarvester::XpPerTile() const {
    return int(_gmt->ParkProperties().personal_xp_per_tile());
}
int PersonalParkPlayHarvester::CooldownSeconds() const {
    return int(_gmt->ParkProperties().personal_tile_cooldown());
}

Task<bool> PersonalParkPlayHarvester::Grant(std::vector<Tile> tiles, Inventory::RewardsProto rewards) {
    std::vector<std::string> ids;
    for (const Tile& tile : tiles) ids.push_back(tile.id);
    const auto reply = _harvestApi->GrantPersonalParkRewards(ids, rewards);
    co_await _deals->Follow(reply);
    co_return !reply.IsLost();
}

}  // namespace Orvex
