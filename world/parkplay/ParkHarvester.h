#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class Governor;
class HarvestApi;
class InventoryManager;
class PlayerApi;
class PlayerInventoryUpdate;

// Keeps count of the tiles that the player has walked over. Every few seconds the server grants what was on
// them, and is asked until it has answered: within an hour it pays for each tile once. After a while there is
// something on them again.
class ParkHarvester : public Service {
public:
    bool IsPoppable(const std::string& tile) const { return !_popped.contains(tile); }
    void AddToPopped(const std::string& tile, const std::string& region, Resource::ResourceType resource);
    // What the player gets from a tile, with the boosts that run.
    Inventory::RewardsProto RewardsOfTile(Resource::ResourceType resource) const;
    // What one tile holds.
    virtual int AmountPerTile() const = 0;
    virtual int XpPerTile() const = 0;

    void OnDestroy() override;

protected:
    void Begin(int cooldownCheckSeconds = kLongestPause);
    static constexpr int kLongestPause = 60;
    struct Tile {
        std::string id, region;
        Resource::ResourceType resource;
    };
    virtual int CooldownSeconds() const = 0;
    // False when no answer came.
    virtual Task<bool> Grant(std::vector<Tile> tiles, Inventory::RewardsProto rewards) = 0;
    virtual void Save() {}
    // Those of a group recover together.
    virtual std::string GroupOf(const std::string& tile) const { return tile; }
    void Restore(const std::string& tile, int resource, int64_t since);
    void Cooldown();

    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<HarvestApi> _harvestApi;
    Inject<PlayerInventoryUpdate> _inventory;
    std::map<std::string, int> _popped;          // with their resources
    std::map<std::string, int64_t> _timestamps;  // by group, from the first tile on
    std::vector<Tile> _unpaid;                   // the server hasn't answered yet

private:
    void Harvest();
    Task<> AskForPay();
    Task<> Every(int seconds, void (ParkHarvester::*action)());

    Inject<Governor> _governor;
    Inject<InventoryManager> _inventoryManager;
    std::vector<Tile> _queue;  // since the last time
    Task<> _asking;
};

// Of the parks that everybody sees. Remembered on this device, for each of its players.
class ParkPlayHarvester : public ParkHarvester {
public:
    int AmountPerTile() const override;
    int XpPerTile() const override;
    void OnCreate() override;
    void OnDestroy() override;
    // There is something on every tile again.
    void ResetHarvestData();

protected:
    int CooldownSeconds() const override;
    Task<bool> Grant(std::vector<Tile> tiles, Inventory::RewardsProto rewards) override;
    std::string GroupOf(const std::string& tile) const override;

    void Save() override;

private:
    Inject<StoredSettings> _settings;
    Inject<PlayerApi> _playerApi;
    std::string _player;  // whose record it is
};

// Of the player's own gardens, which the server remembers.
class PersonalParkPlayHarvester : public ParkHarvester {
public:
    int AmountPerTile() const override;
    int XpPerTile() const override;
    void OnCreate() override;
    bool IsInitialized() const { return _isInitialized; }

protected:
    int CooldownSeconds() const override;
    Task<bool> Grant(std::vector<Tile> tiles, Inventory::RewardsProto rewards) override;

private:
    void OnInventoryUpdated();
    bool _isInitialized = false;
};

}  // namespace Orvex
