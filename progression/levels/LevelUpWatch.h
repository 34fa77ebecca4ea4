#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class MapMoments;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

inline constexpr ScreenId<int> kLevelUp{"LevelUpView"};  // the level

// Tells the player of a new level, once they are on the map.
class LevelUpWatch : public Service {
public:
    void OnCreate() override;

private:
    int Level() const;
    Task<> Celebrate();

    Inject<MapMoments> _moments;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _history;
    int _level = 0;
};

}  // namespace Orvex
