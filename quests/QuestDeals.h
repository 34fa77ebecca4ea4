#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Engine {
class StoredSettings;
}
namespace Orvex::Loot {
class LootPackageProto;
}
namespace Orvex::Quest {
class QuestProto;
}

namespace Orvex {

class Deals;
class HarvestApi;
class InventoryApi;
class InventoryManager;
class NPCSpawner;
class OrvexTelemetry;
class PlayerApi;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

// What the player does with quests, wherever they are shown. Everybody hears of it, also when that place is
// gone by then. Who gave a quest is named by their id; nobody is the guide.
class QuestDeals : public Service {
public:
    // True when the player holds it then. With a full quest log they are offered more room.
    Task<bool> Accept(std::string npcId, std::string questId);
    // The guide takes over; `uid` is that of the player's own copy.
    void Start(const std::string& uid);
    // Takes the reward. False when all is as it was: the quest stays to be claimed.
    Task<bool> Complete(std::string npcId, std::string questId);
    Task<bool> Abandon(std::string npcId, std::string questId);

    // What it brings: perhaps something made for this player. Null when the quest itself names it.
    const Loot::LootPackageProto* LootOf(const std::string& npcId, const Quest::QuestProto& quest) const;

private:
    bool IsOverMap() const;
    void AwardVictoryPoints(int points);

    Inject<Deals> _deals;
    Inject<HarvestApi> _harvest;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<NPCSpawner> _people;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _screens;
    Inject<Engine::StoredSettings> _settings;
};

}  // namespace Orvex
