#pragma once

#include "engine/core/Component.h"

namespace Orvex {

class InventoryManager;
class QuestChainController;
class ScreenHistoryManager;

// Newcomers choose their look, their name and their faction. Until then the game begins anew at each start.
class FirstSteps : public Component {
public:
    void OnStart() override { _steps = Play(); }

private:
    Task<> Play();

    Inject<InventoryManager> _inventory;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _screens;
    Task<> _steps;
};

}  // namespace Orvex
