#pragma once

#include "app/screens/ScreenSignals.h"
#include "world/hud/SidebarPromotion.h"

namespace Orvex {

class MapMoments;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

inline constexpr ScreenId<int> kLevelUp{"LevelUpView"};  // the level

// Tells the player of a new level, once they are on the map. Whoever puts its reward off finds it beside that.
class LevelUpWatch : public SidebarPromotion {
public:
    void OnCreate() override;

private:
    int Level() const;
    int FirstUnclaimed() const;  // 0 for none
    Task<> Celebrate(int level);
    Task<> Remind();

    Inject<MapMoments> _moments;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _history;
    int _level = 0;
};

}  // namespace Orvex
