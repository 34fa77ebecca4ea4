#pragma once

#include "tutorial/lessons/Lessons.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class IPlayerApi;
class PlayerInventoryUpdate;

// What the guide says when a player opens something for the first time. Features tell when that is due.
class FirstLessons : public Lessons {
public:
    void OnCreate() override;

private:
    Task<> ShowSoloSettlement();
    bool HasBuilt() const;
    Task<> ShowFirstGame();
    template <class Signal>
    Task<> SayWhen(Flow& words, const char* line);

    Task<> ShowBackpack();
    Task<> ShowPlacement();
    Task<> ShowResearch();

    Inject<GameMasterTemplateUpdate> _prices;
    Inject<InventoryManager> _inventoryManager;
    Inject<IPlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
};

}  // namespace Orvex
